import {
  degreeDays,
  type EnvelopeInput,
  type EnvelopeResult,
  heatFlux,
  NORM_CLIMATE_VERSION,
  requiredResistance,
  seasonalHeatLoss,
  surfaceCoefficients,
} from '@marlox/thermal-core'
import { countedInput } from '../counted-input.ts'
import { annualMoisture } from './annual-moisture.ts'
import { conditionDiagnostics } from './condition-checks.ts'
import { type Figures, findings } from './findings.ts'
import { innerSurface, layerResults } from './layer-results.ts'
import { sectionOf } from './section.ts'
import { layerDiagnostics, totalOf, workingLayers } from './working-layers.ts'

/** Tells these results from the thermal calculator's, whose method is finer and gives slightly other figures. */
const METHOD_VERSION = 'Quenvar-SP50-2024.1'

/** One layered construction after SP 50.13330.2024. What is wrong with the input comes back as diagnostics. */
export function calculateWallEnvelope(given: EnvelopeInput): EnvelopeResult {
  const input = countedInput(given)
  const { kind, climate, insideTemperatureC } = input
  const surfaces = surfaceCoefficients(kind)
  const working = workingLayers(input)
  const section = sectionOf(working, surfaces)
  const heatingDegreeDays = degreeDays(insideTemperatureC, climate) ?? Number.NaN
  const layers = layerResults(input, working, section)
  const surfaceIsWet = innerSurface(input, layers)?.isWet ?? false
  const massPerAreaKgM2 = totalOf(working, 'massPerAreaKgM2')
  const actualThicknessMm = layers.reduce((sum, layer) => sum + layer.thicknessMm, 0)

  const figures: Figures = presentFields({
    calculatedAt: new Date().toISOString(),
    methodVersion: METHOD_VERSION,
    climateCatalogVersion: NORM_CLIMATE_VERSION,
    thermalResistance: section.thermalResistance,
    requiredResistance: requiredResistance(
      kind,
      insideTemperatureC,
      climate.coldFiveDayC,
      heatingDegreeDays,
      surfaces,
    ),
    ...heatLosses(input, surfaces.n, heatingDegreeDays, section.thermalResistance),
    actualThicknessMm,
    massPerAreaKgM2,
    averageDensityKgM3:
      massPerAreaKgM2 !== undefined && actualThicknessMm > 0
        ? massPerAreaKgM2 / (actualThicknessMm / 1000)
        : undefined,
    condensationRisk: surfaceIsWet || layers.some(layer => layer.condensationRisk),
    ...annualMoisture(input, section),
    layers: layers.map(presentFields),
  })
  const diagnostics = [
    ...conditionDiagnostics(input),
    ...working.flatMap(layer => layerDiagnostics(layer, input.operationCondition)),
    ...findings(figures, surfaceIsWet),
  ]
  return { valid: diagnostics.every(({ level }) => level !== 'error'), ...figures, diagnostics }
}

function heatLosses(input: EnvelopeInput, n: number, heatingDegreeDays: number, resistance?: number) {
  if (!resistance) return {}
  const { insideTemperatureC, outsideTemperatureC, areaM2 } = input
  const heatLossWM2 = heatFlux(insideTemperatureC, outsideTemperatureC, n, resistance)
  const seasonalEnergyKwhM2 = seasonalHeatLoss(heatingDegreeDays, n, resistance)
  return {
    heatLossWM2,
    seasonalEnergyKwhM2,
    totalHeatLossW: areaM2 ? heatLossWM2 * areaM2 : undefined,
    totalSeasonalEnergyKwh: areaM2 ? seasonalEnergyKwhM2 * areaM2 : undefined,
  }
}

/** The result is stored with the walls, and is to be the same record after a save and a load. */
function presentFields<Fields extends object>(fields: Fields): Fields {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields
}
