/** The selection's input block by name. Spacings and drops are rising. */
export class Request {
  /** Pairs of diameter and wall, mm. */
  pipes: f64[]
  spacingsMm: f64[]
  dropsC: f64[]
  fitsSupply: bool
  areaM2: f64
  loadWm2: f64
  maxRippleC: f64
  isSerpentine: bool
  waterRows: i32
  maxPressurePa: f64

  constructor(block: StaticArray<f64>) {
    this.pipes = block.slice(8, 8 + 2 * i32(block[0]))
    this.spacingsMm = block.slice(18, 18 + i32(block[1]))
    this.dropsC = block.slice(23, 23 + i32(block[2]))
    this.fitsSupply = block[3] === 1
    this.areaM2 = block[4]
    this.loadWm2 = block[5]
    this.maxRippleC = block[6] < 0 ? f64.POSITIVE_INFINITY : block[6]
    this.isSerpentine = block[7] === 1
    this.waterRows = i32(block[30])
    this.maxPressurePa = block[31]
  }
}
