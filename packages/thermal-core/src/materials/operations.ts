import type {
  EnvelopeLayer,
  FrameExecution,
  LogExecution,
  OperationCondition,
  ThermalMaterial,
} from '../types.ts'
import { findCatalogueMaterial } from './catalogue.ts'

/** What one zone of a layer adds to the section; a property is absent when it is not known. */
export type ZoneProperties = {
  thermalResistance?: number
  vaporResistance?: number
  massPerAreaKgM2?: number
}

export function isPositiveNumber(value: number | undefined): value is number {
  return value !== undefined && Number.isFinite(value) && value > 0
}

export function cloneMaterial(material: ThermalMaterial): ThermalMaterial {
  return structuredClone(material)
}

export function isMetalMaterial(material: ThermalMaterial | undefined): boolean {
  return (
    material !== undefined &&
    (material.id === 'sp50-m-245' || /сталь|алюмин|медь|латун|чугун/i.test(material.name))
  )
}

export function conductivityFor(
  material: ThermalMaterial | undefined,
  condition: OperationCondition,
): number | undefined {
  return condition === 'A' ? material?.conductivityA : material?.conductivityB
}

export function materialProperty(
  material: ThermalMaterial | undefined,
  condition: OperationCondition,
  kind: 'conductivity' | 'vapor' | 'density',
): number | undefined {
  if (kind === 'conductivity') return conductivityFor(material, condition)
  return kind === 'vapor' ? material?.vaporPermeability : material?.densityKgM3
}

/** Metal studs no thicker than 3 mm are steel profiles, whose flanges are 45 mm wide unless given. */
export function profileFlangeWidth(layer: EnvelopeLayer): number | undefined {
  if (layer.execution?.mode !== 'frame') return undefined
  const { profileFlangeWidthMm, studWidthMm } = layer.execution
  if (profileFlangeWidthMm !== undefined) return profileFlangeWidthMm
  return isMetalMaterial(layer.secondaryMaterial) && studWidthMm <= 3 ? 45 : undefined
}

/** The sum of two zones in series; what one of them lacks, the sum lacks. */
export function addZoneProperties(first: ZoneProperties, second?: ZoneProperties): ZoneProperties {
  const sum: ZoneProperties = {}
  for (const key of ['thermalResistance', 'vaporResistance', 'massPerAreaKgM2'] as const) {
    const a = first[key]
    const b = second ? second[key] : 0
    if (a !== undefined && b !== undefined) sum[key] = a + b
  }
  return sum
}

export function secondaryFractionOf(layer: EnvelopeLayer): number {
  return Math.min(1, Math.max(0, layer.secondaryFraction ?? 0.1))
}

export function defaultStudMaterial(): ThermalMaterial {
  return cloneMaterial(findCatalogueMaterial('wood-pine')!)
}

export function defaultMortarMaterial(): ThermalMaterial {
  return cloneMaterial(findCatalogueMaterial('cement-mortar')!)
}

/** Whether the layer is of a kind whose make-up the execution editor handles. */
export function hasExecutionKind(layer: EnvelopeLayer): boolean {
  return ['solid', 'frame', 'cross-frame', 'masonry', 'log'].includes(layer.kind)
}

export function defaultFrameExecution(cross = false): FrameExecution {
  const frame: FrameExecution = { mode: 'frame', studWidthMm: 50, studStepMm: 600 }
  if (cross)
    frame.cross = { material: defaultStudMaterial(), memberWidthMm: 50, memberDepthMm: 50, memberStepMm: 600 }
  return frame
}

export function defaultLogExecution(thicknessMm: number): LogExecution {
  const diameterMm = isPositiveNumber(thicknessMm) ? thicknessMm : 200
  return { mode: 'log', diameterMm, grooveWidthMm: diameterMm / 2 }
}

/** Groove width as a share of the log's diameter, %. */
export function logCupRatio(layer: EnvelopeLayer): number | undefined {
  if (layer.kind !== 'log' || layer.execution?.mode !== 'log') return undefined
  const { diameterMm, grooveWidthMm } = layer.execution
  return isPositiveNumber(diameterMm) && isPositiveNumber(grooveWidthMm)
    ? (grooveWidthMm / diameterMm) * 100
    : undefined
}

const oneDecimal = new Intl.NumberFormat('ru-RU', { maximumFractionDigits: 1 })

export function formatOneDecimal(value: number): string {
  return oneDecimal.format(value)
}
