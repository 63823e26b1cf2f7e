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

// The compiled solver's input block has slots for just as many pipes, spacings and drops, and the page's chapter on the
// selection counts them.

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
