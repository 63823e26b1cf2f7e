export interface SectionProfilePoint {
  /** From the axis of the supply pipe. */
  xMm: number
  temperatureC: number
}

/** Flows in `Wm` are per metre of pipe run, for a strip two spacings wide: one supply and one return pipe. */
export interface SectionResult {
  supplySurfaceC: number
  returnSurfaceC: number
  /** Positive from the floor to the room. */
  heatAboveWm: number
  /** Positive downward. */
  heatBelowWm: number
  pipeHeatWm: number
  /** The part of it that the return pipe gives; negative when that takes heat from the floor. */
  returnHeatWm: number
  balanceRelative: number
  meanSurfaceAboveC: number
  /** Behind the ground's resistance, for a floor on ground. */
  meanSurfaceBelowC: number
  coefficientAboveWm2K: number
  coefficientBelowWm2K: number
  /** Fields solved until the surface exchange agreed. */
  exchangeIterations: number
  cells: number
  /** Conjugate-gradient iterations of the last field. */
  iterations: number
  /** The floor's surface from the supply axis to the return axis: both axes and every column of the mesh. */
  profile: SectionProfilePoint[]
  /** The top of the screed, under the covering, at the same places. */
  screedProfile: SectionProfilePoint[]
  meanScreedC: number
}

/** A flow of the result per square metre of floor, W/m². */
export function heatPerArea(heatWm: number, spacingMm: number): number {
  return heatWm / ((2 * spacingMm) / 1000)
}

export function temperatureRange(profile: SectionProfilePoint[]): { lowestC: number; highestC: number } {
  const temperatures = profile.map(point => point.temperatureC)
  return { lowestC: Math.min(...temperatures), highestC: Math.max(...temperatures) }
}

/** The warmest less the coldest place of the floor's surface, °C. */
export function surfaceRipple({ profile }: SectionResult): number {
  const { lowestC, highestC } = temperatureRange(profile)
  return highestC - lowestC
}
