export interface PipeSize {
  /** The outer diameter. */
  pipeDiameterMm: number
  pipeWallMm: number
}

/** The pipe, how far apart it is laid, and the water in it. */
export interface PipeLoop extends PipeSize {
  spacingMm: number
  supplyC: number
  returnC: number
}

/** In the order in which the selection tries them. */
export const PIPE_SIZES: PipeSize[] = [
  { pipeDiameterMm: 16, pipeWallMm: 2.2 },
  { pipeDiameterMm: 16, pipeWallMm: 2 },
  { pipeDiameterMm: 17, pipeWallMm: 2 },
  { pipeDiameterMm: 20, pipeWallMm: 2.2 },
  { pipeDiameterMm: 20, pipeWallMm: 2 },
]

/** mm. */
export const PIPE_SPACINGS = [100, 150, 200, 300, 400]

/** Supply less return, °C. */
export const TEMPERATURE_DROPS = [1, 2, 3, 5, 7, 10, 15]

/** The loop's own five numbers out of a record that holds more. */
export function pipeLoopOf({ pipeDiameterMm, pipeWallMm, spacingMm, supplyC, returnC }: PipeLoop): PipeLoop {
  return { pipeDiameterMm, pipeWallMm, spacingMm, supplyC, returnC }
}
