const PIPE_WALL_CONDUCTIVITY: f64 = 0.35

/** The input block by name. Levels are in metres above the plane that the pipes lie on. */
export class Floor {
  pipeDiameterMm: f64
  pipeWallMm: f64
  spacingMm: f64
  supplyC: f64
  returnC: f64
  screedMm: f64
  airAboveC: f64
  lowerC: f64
  meshFactor: f64
  lowerResistance: f64

  bottom: f64
  slabBottom: f64
  slabTop: f64
  screedTop: f64
  supportTop: f64
  surface: f64

  underSlabConductivity: f64
  slabConductivity: f64
  insulationConductivity: f64
  screedConductivity: f64
  supportConductivity: f64
  coveringConductivity: f64

  constructor(block: StaticArray<f64>) {
    this.pipeDiameterMm = block[0]
    this.pipeWallMm = block[1]
    this.spacingMm = block[2]
    this.supplyC = block[3]
    this.returnC = block[4]
    this.slabTop = -block[5] / 1000
    this.screedMm = block[6]
    this.screedTop = block[6] / 1000
    this.airAboveC = block[7]
    this.lowerC = block[8]
    this.meshFactor = block[9]
    this.supportTop = this.screedTop + block[10] / 1000
    this.supportConductivity = block[11]
    this.surface = this.supportTop + block[12] / 1000
    this.coveringConductivity = block[13]
    this.slabBottom = this.slabTop - block[14] / 1000
    this.slabConductivity = block[15]
    this.lowerResistance = block[16]
    this.insulationConductivity = block[17]
    this.screedConductivity = block[18]
    this.bottom = this.slabBottom - block[19] / 1000
    this.underSlabConductivity = block[20]
  }

  get spacing(): f64 {
    return this.spacingMm / 1000
  }

  get radius(): f64 {
    return this.pipeDiameterMm / 2000
  }

  get boreRadius(): f64 {
    return this.radius - this.pipeWallMm / 1000
  }

  /** The temperature below, above the room air. */
  get lowerOffset(): f64 {
    return this.lowerC - this.airAboveC
  }

  get holdsPipe(): bool {
    const diameterMm = this.pipeDiameterMm
    const hasBore = this.pipeWallMm > 0 && diameterMm > 2 * this.pipeWallMm
    return hasBore && this.screedMm > diameterMm && this.spacingMm > diameterMm
  }

  conductivityAt(y: f64, fromAxis: f64): f64 {
    if (y < this.slabBottom) return this.underSlabConductivity
    if (y < this.slabTop) return this.slabConductivity
    if (y < 0) return this.insulationConductivity
    if (y > this.supportTop) return this.coveringConductivity
    if (y > this.screedTop) return this.supportConductivity
    return fromAxis < this.radius ? PIPE_WALL_CONDUCTIVITY : this.screedConductivity
  }
}
