import { isPositiveNumber } from '../materials/material-properties.ts'
import type { EnvelopeDiagnostic, EnvelopeInput, EnvelopeLayer, OperationCondition } from '../types.ts'
import { validateExecution } from './execution/execution-check.ts'
import { crossMembersOf } from './execution/execution-geometry.ts'
import { executionProperties } from './execution/execution-properties.ts'
import { layerConductivity, layerMassPerArea, layerVaporResistance } from './layers/layer-properties.ts'
import { CONDITION_LETTERS, closedAirLayerResistance } from './norms.ts'

/** An enabled layer with its own properties. */
export type SectionEntry = {
  layer: EnvelopeLayer
  /** The first ventilated gap, where outside air begins, or a layer outside it. */
  excluded: boolean
  ambientBoundary: boolean
  thermalResistance?: number
  vaporResistance?: number
  mass?: number
}

/** A thickness that is missing or senseless takes no room, mm. */
export function soundThickness({ thicknessMm }: EnvelopeLayer): number {
  return Number.isFinite(thicknessMm) ? Math.max(0, thicknessMm) : 0
}

function thermalResistance(layer: EnvelopeLayer, input: EnvelopeInput): number | undefined {
  const { kind, thicknessMm } = layer
  if (kind === 'ventilated-gap' || kind === 'membrane') return 0
  if (kind === 'air-gap')
    return (
      layer.fixedThermalResistance ??
      closedAirLayerResistance(
        thicknessMm,
        input.kind,
        0,
        input.insideTemperatureC,
        input.outsideTemperatureC,
      )
    )
  const madeUp = executionProperties(layer, input.operationCondition)?.thermalResistance
  if (madeUp !== undefined) return madeUp
  const conductivity = layerConductivity(layer, input.operationCondition)
  return conductivity !== undefined && conductivity > 0 ? thicknessMm / 1000 / conductivity : undefined
}

function isResistance(value: number | undefined): value is number {
  return value !== undefined && Number.isFinite(value) && value >= 0
}

/** Outside a ventilated gap a thickness counts only for the mass, so it may be missing there. */
function thicknessFits({ layer: { kind, thicknessMm }, excluded }: SectionEntry): boolean {
  if (excluded) return !(thicknessMm < 0)
  return Number.isFinite(thicknessMm) && (kind === 'membrane' ? thicknessMm >= 0 : thicknessMm > 0)
}

function entryDiagnostics(entry: SectionEntry, condition: OperationCondition): EnvelopeDiagnostic[] {
  const { id: layerId, name } = entry.layer
  // Every property follows from the thickness: with a wrong one they would all seem to be missing.
  if (!thicknessFits(entry))
    return [{ code: 'THICKNESS', level: 'error', message: `Проверьте толщину слоя «${name}».`, layerId }]
  if (entry.excluded) return massDiagnostic(entry)
  const heat = heatDiagnostics(entry, condition)
  const geometry = heat.filter(({ code }) => code === 'EXECUTION_GEOMETRY')
  return geometry.length > 0 ? geometry : [...heat, ...massDiagnostic(entry), ...vaporDiagnostics(entry)]
}

function massDiagnostic({ layer, mass }: SectionEntry): EnvelopeDiagnostic[] {
  if (mass !== undefined) return []
  const message =
    layer.kind === 'membrane'
      ? `Для мембраны «${layer.name}» не задана масса 1 м².`
      : `Массу нельзя определить: у слоя «${layer.name}» нет плотности.`
  return [{ code: 'MISSING_DENSITY', level: 'warning', message, layerId: layer.id }]
}

function heatDiagnostics(entry: SectionEntry, condition: OperationCondition): EnvelopeDiagnostic[] {
  const { layer } = entry
  const { id: layerId, name, kind } = layer
  const diagnostics: EnvelopeDiagnostic[] = []
  for (const detail of validateExecution(layer))
    diagnostics.push({
      code: 'EXECUTION_GEOMETRY',
      level: 'error',
      message: `Проверьте исполнение слоя «${name}»: ${detail}`,
      layerId,
    })
  if (isResistance(entry.thermalResistance)) return diagnostics
  if (kind === 'air-gap')
    diagnostics.push({
      code: 'AIR_GAP_RESISTANCE',
      level: 'error',
      message: `Для прослойки «${name}» таблица Г.1 СП 50 задаёт сопротивление при толщине 10–300 мм. Проверьте толщину или сохранённое сопротивление.`,
      layerId,
    })
  else
    diagnostics.push({
      code: 'MISSING_CONDUCTIVITY',
      level: 'error',
      message: `Для слоя «${name}» не задана теплопроводность для условий ${CONDITION_LETTERS[condition]}.`,
      layerId,
    })
  return diagnostics
}

function vaporDiagnostics({ layer, vaporResistance }: SectionEntry): EnvelopeDiagnostic[] {
  const { id: layerId, name } = layer
  if (isResistance(vaporResistance)) return []
  if (vaporResistance !== undefined)
    return [
      {
        code: 'VAPOR_RESISTANCE_INPUT',
        level: 'error',
        message: `Для слоя «${name}» сопротивление пару должно быть конечным числом не меньше нуля.`,
        layerId,
      },
    ]
  return [{ code: 'MISSING_VAPOR', level: 'warning', message: missingVaporText(layer), layerId }]
}

function missingVaporText(layer: EnvelopeLayer): string {
  const { name, kind, material, secondaryMaterial } = layer
  if (kind === 'membrane') return `Для мембраны «${name}» задайте Rп или Sd.`
  const tight = [secondaryMaterial, crossMembersOf(layer)?.material].find(
    part => part?.vaporPermeability === 0,
  )
  return tight && isPositiveNumber(material?.vaporPermeability)
    ? `Влажностный режим не рассчитан: материал «${tight.name}» в слое «${name}» не пропускает пар (μ = 0).`
    : `Для слоя «${name}» не задана паропроницаемость.`
}

/** The enabled layers with their own properties, and what is wrong with them. */
export function sectionEntries(input: EnvelopeInput): {
  entries: SectionEntry[]
  diagnostics: EnvelopeDiagnostic[]
} {
  const entries: SectionEntry[] = []
  const diagnostics: EnvelopeDiagnostic[] = []
  let outside = false
  for (const layer of input.layers) {
    if (!layer.enabled) continue
    const ambientBoundary: boolean = !outside && layer.kind === 'ventilated-gap'
    outside ||= ambientBoundary
    const entry: SectionEntry = {
      layer,
      excluded: outside,
      ambientBoundary,
      thermalResistance: thermalResistance(layer, input),
      vaporResistance: layerVaporResistance(layer),
      mass: layerMassPerArea(layer),
    }
    entries.push(entry)
    diagnostics.push(...entryDiagnostics(entry, input.operationCondition))
  }
  return { entries, diagnostics }
}

/** Whether outside air flows through the construction, which changes the coefficient of its outer surface. */
export function hasVentilatedGap(input: EnvelopeInput): boolean {
  return input.layers.some(layer => layer.enabled && layer.kind === 'ventilated-gap')
}
