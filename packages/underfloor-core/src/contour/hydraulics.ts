import { isPositive } from '../numbers.ts'
import { type ContourLayout, contourLayout, type LayingPattern } from './contour-layout.ts'
import type { PipeLoop } from './pipe-loop.ts'
import { waterPropertiesAt } from './water.ts'

export interface ContourHydraulics extends ContourLayout {
  /** The heat given off upward and downward together. */
  powerW: number
  waterFlowLh: number
  velocityMs: number
  reynolds: number
  gradientPaM: number
  pipePressurePa: number
  bendPressurePa: number
  pressurePa: number
}

/** What one contour may lose, bends included. */
export const PRESSURE_LIMIT_PA = 25_000

/** Of a polymer pipe, m. */
const PIPE_ROUGHNESS = 7e-6

// Loss coefficients of a long-radius elbow and a return bend (EPANET 2.2 user manual, table 3.3).
const BEND_90_LOSS = 0.6
const BEND_180_LOSS = 2.2

const LAMINAR_UP_TO = 2000
const TURBULENT_FROM = 4000

/** Darcy's factor: 64/Re, Swamee–Jain, and between them Dunlop's cubic as in EPANET. */
export function frictionFactor(reynolds: number, relativeRoughness: number): number {
  if (reynolds <= 0) return 0
  if (reynolds <= LAMINAR_UP_TO) return 64 / reynolds
  if (reynolds >= TURBULENT_FROM)
    return 0.25 / Math.log10(relativeRoughness / 3.7 + 5.74 / reynolds ** 0.9) ** 2
  const r = reynolds / LAMINAR_UP_TO
  const a = 5.74 / TURBULENT_FROM ** 0.9
  const y2 = relativeRoughness / 3.7 + a
  const y3 = -2 * Math.log10(y2)
  const fa = 1 / y3 ** 2
  const fb = fa * (2 - (3.6 * a) / (Math.LN10 * y2 * y3))
  const cubic = 0.032 - 3 * fa + 0.5 * fb
  return 7 * fa - fb + r * (0.128 - 17 * fa + 2.5 * fb + r * (-0.128 + 13 * fa - 2 * fb + r * cubic))
}

/** Flow and losses of the contour whose pipes give off `heatWm2`; nothing when they cannot be estimated. */
export function contourHydraulics(
  areaM2: number | undefined,
  heatWm2: number,
  parameters: PipeLoop,
  layout: LayingPattern = 'spiral',
): ContourHydraulics | undefined {
  if (!isPositive(areaM2) || !isPositive(heatWm2)) return undefined
  const { pipeDiameterMm, pipeWallMm, spacingMm, supplyC, returnC } = parameters
  const boreM = (pipeDiameterMm - 2 * pipeWallMm) / 1000
  const dropC = supplyC - returnC
  const water = waterPropertiesAt((supplyC + returnC) / 2)
  const contour = contourLayout(areaM2, spacingMm, layout)
  if (!water || !contour || !isPositive(boreM) || !isPositive(dropC)) return undefined

  const powerW = areaM2 * heatWm2
  const flowM3s = powerW / (water.heatCapacityJkgK * dropC) / water.densityKgM3
  const velocityMs = flowM3s / ((Math.PI * boreM ** 2) / 4)
  const reynolds = (water.densityKgM3 * velocityMs * boreM) / water.viscosityPaS
  const dynamicPa = (water.densityKgM3 * velocityMs ** 2) / 2
  const gradientPaM = (frictionFactor(reynolds, PIPE_ROUGHNESS / boreM) * dynamicPa) / boreM
  const pipePressurePa = gradientPaM * contour.lengthM
  const bendPressurePa = (BEND_90_LOSS * contour.bends90 + BEND_180_LOSS * contour.bends180) * dynamicPa
  const hydraulics = {
    ...contour,
    powerW,
    waterFlowLh: flowM3s * 3_600_000,
    velocityMs,
    reynolds,
    gradientPaM,
    pipePressurePa,
    bendPressurePa,
    pressurePa: pipePressurePa + bendPressurePa,
  }
  return Object.values(hydraulics).every(Number.isFinite) ? hydraulics : undefined
}
