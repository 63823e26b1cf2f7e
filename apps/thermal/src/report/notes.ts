import {
  type EnvelopeInput,
  type EnvelopeLayer,
  type EnvelopeResult,
  saturationPressureNote,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import type { ReportModel } from './report-model.ts'

/** What the calculation rests on; last the sources of the materials that `materialsOf` takes from every layer. */
function sources(
  { climate, layers }: EnvelopeInput,
  materialsOf: (layer: EnvelopeLayer) => (ThermalMaterial | undefined)[],
): string[] {
  const materialSources = layers.flatMap(materialsOf).map(material => material?.source ?? '')
  return [
    climate.source,
    saturationPressureNote,
    'СП 50.13330.2024 «Тепловая защита зданий»',
    ...new Set(materialSources),
  ].filter(Boolean)
}

export function crossMaterial({ execution }: EnvelopeLayer): ThermalMaterial | undefined {
  return execution?.mode === 'frame' ? execution.cross?.material : undefined
}

/** Where a layer is named as the reason for a missing moisture result, the general remark would blame the climate. */
function remarksOf({ diagnostics }: EnvelopeResult): string[] {
  const layerIsNamed = diagnostics.some(({ code }) => code === 'MISSING_VAPOR')
  return diagnostics
    .filter(({ code }) => !(layerIsNamed && code === 'ANNUAL_MOISTURE_DATA'))
    .map(({ message }) => message)
}

/** Every remark of the calculation and every source. */
export function reportNotes({ input, result }: ReportModel): string[] {
  return [
    ...remarksOf(result),
    ...sources(input, layer => [layer.material, layer.secondaryMaterial, crossMaterial(layer)]),
  ]
}

/** The same in short: remarks with a bullet, numbered sources of the main materials. */
export function shortNotes({ input, result }: ReportModel): string[] {
  const remarks = remarksOf(result)
  return [
    ...(remarks.length > 0 ? remarks : ['Ошибок и предупреждений нет.']).map(remark => `• ${remark}`),
    ...sources(input, layer => [layer.material]).map((source, index) => `${index + 1}. ${source}`),
  ]
}
