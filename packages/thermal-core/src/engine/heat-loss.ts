import type { ConstructionKind, RequiredResistance } from '../types.ts'
import type { SurfaceCoefficients } from './norms.ts'

/** Heat flux through the construction, W/m²; n is the position of its outer surface (SP 50.13330). */
export function heatFlux(insideC: number, outsideC: number, n: number, resistance: number): number {
  return (n * (insideC - outsideC)) / resistance
}

/** Heat lost over the heating period, kWh/m² (SP 50.13330). */
export function seasonalHeatLoss(heatingDegreeDays: number, n: number, resistance: number): number {
  return (24 * n * heatingDegreeDays) / (resistance * 1000)
}

/** Resistance that keeps the inner surface warm enough, m²·°C/W (SP 50.13330). */
function sanitaryResistance(
  insideC: number,
  coldFiveDayC: number,
  { n, deltaTn, insideHeatTransferCoefficient }: SurfaceCoefficients,
): number {
  return (n * (insideC - coldFiveDayC)) / (deltaTn * insideHeatTransferCoefficient)
}

/** Requirements for the construction, m²·°C/W (SP 50.13330). */
export function requiredResistance(
  kind: ConstructionKind,
  insideC: number,
  coldFiveDayC: number,
  heatingDegreeDays: number,
  surfaces: SurfaceCoefficients,
): RequiredResistance {
  const base = surfaces.baseA + surfaces.baseB * heatingDegreeDays
  const conditionalCoefficient = kind === 'wall' ? 0.63 : 0.8
  return {
    sanitary: sanitaryResistance(insideC, coldFiveDayC, surfaces),
    element: base,
    base,
    conditionalMinimum: base * conditionalCoefficient,
    conditionalCoefficient,
  }
}
