import {
  cleaned,
  type FloorSection,
  isFiniteNumber,
  isFloorSection,
  isPositive,
  isRecord,
  type PipeLoop,
} from '@marlox/underfloor-core'

export interface UnderfloorSettings extends PipeLoop {
  automaticCalculation?: boolean
  section?: FloorSection
}

function defaultSection(): FloorSection {
  return { airAboveC: 20, airBelowC: 20, screedMm: 70, insulationMm: 50 }
}

export function defaultUnderfloorSettings(): UnderfloorSettings {
  return {
    pipeDiameterMm: 16,
    pipeWallMm: 2,
    spacingMm: 150,
    supplyC: 45,
    returnC: 35,
    section: defaultSection(),
  }
}

export function sectionOf(settings: UnderfloorSettings): FloorSection {
  return settings.section ?? defaultSection()
}

export function withSection(settings: UnderfloorSettings, patch: Partial<FloorSection>): UnderfloorSettings {
  return { ...settings, section: { ...sectionOf(settings), ...patch } }
}

/** Whether the pipe fits its screed is for the calculation to say: the user may be halfway through an edit. */
export function isUnderfloorSettings(value: unknown): value is UnderfloorSettings {
  return (
    isRecord(value) &&
    [value.pipeDiameterMm, value.pipeWallMm, value.spacingMm].every(isPositive) &&
    [value.supplyC, value.returnC].every(isFiniteNumber) &&
    (value.automaticCalculation === undefined || typeof value.automaticCalculation === 'boolean') &&
    (value.section === undefined || isFloorSection(value.section))
  )
}

/** Supply less return, so that 45 − 37.9 is 7.1 to the last digit. */
export function temperatureDrop({ supplyC, returnC }: PipeLoop): number {
  return Number((supplyC - returnC).toPrecision(12))
}

function withWater(
  settings: UnderfloorSettings,
  supplyC: number,
  dropC: number,
): UnderfloorSettings | undefined {
  const returnC = cleaned(supplyC - dropC)
  return Number.isFinite(returnC) ? { ...settings, supplyC, returnC } : undefined
}

/** The return follows, keeping the drop. */
export function changeSupplyTemperature(settings: UnderfloorSettings, supplyC: number) {
  return withWater(settings, supplyC, temperatureDrop(settings))
}

export function changeTemperatureDrop(settings: UnderfloorSettings, dropC: number) {
  return withWater(settings, settings.supplyC, dropC)
}
