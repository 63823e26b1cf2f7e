import type { EnvelopeDiagnostic, EnvelopeInput, EnvelopeLayer } from '../types.ts'
import { validateExecution } from './execution-check.ts'
import { executionProperties } from './execution-properties.ts'
import { layerConductivity, layerMassPerArea, layerVaporResistance } from './layer-properties.ts'
import { closedAirLayerResistance } from './norms.ts'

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

function massDiagnostic({ layer, mass }: SectionEntry): EnvelopeDiagnostic[] {
  if (mass !== undefined) return []
  const message =
    layer.kind === 'membrane'
      ? `Для мембраны «${layer.name}» не задана масса 1 м².`
      : `Массу нельзя определить: у слоя «${layer.name}» нет плотности.`
  return [{ code: 'MISSING_DENSITY', level: 'warning', message, layerId: layer.id }]
}

function heatDiagnostics(entry: SectionEntry, condition: string): EnvelopeDiagnostic[] {
  const { layer } = entry
  const { id: layerId, name, kind, thicknessMm } = layer
  const diagnostics: EnvelopeDiagnostic[] = []
  const thicknessFits = kind === 'membrane' ? thicknessMm >= 0 : thicknessMm > 0
  if (!Number.isFinite(thicknessMm) || !thicknessFits)
    diagnostics.push({
      code: 'THICKNESS',
      level: 'error',
      message: `Проверьте толщину слоя «${name}».`,
      layerId,
    })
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
      message: `Для слоя «${name}» не задана теплопроводность для условий ${condition}.`,
      layerId,
    })
  return diagnostics
}

function vaporDiagnostics({ layer, vaporResistance }: SectionEntry): EnvelopeDiagnostic[] {
  const { id: layerId, name, kind } = layer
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
  const message =
    kind === 'membrane'
      ? `Для мембраны «${name}» задайте Rп или Sd.`
      : `Для слоя «${name}» не задана паропроницаемость.`
  return [{ code: 'MISSING_VAPOR', level: 'warning', message, layerId }]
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
    if (outside) diagnostics.push(...massDiagnostic(entry))
    else
      diagnostics.push(
        ...heatDiagnostics(entry, input.operationCondition),
        ...massDiagnostic(entry),
        ...vaporDiagnostics(entry),
      )
  }
  return { entries, diagnostics }
}

/** Whether outside air flows through the construction, which changes the coefficient of its outer surface. */
export function hasVentilatedGap(input: EnvelopeInput): boolean {
  return input.layers.some(layer => layer.enabled && layer.kind === 'ventilated-gap')
}
