import {
  ceilingCoefficient,
  EXCHANGE_TOLERANCE,
  floorCoefficient,
  HEATED_CEILING_COEFFICIENT,
  MOST_PASSES,
  mismatch,
} from '../section/exchange'
import { Field } from '../section/field'
import { Section } from '../section/section'
import { Status } from '../status'

/**
 * The inverse calculation. A target fixes the mean surface and with it the floor's coefficient, and at fixed
 * coefficients the field is linear: any field of the geometry is a sum of three, each the response to one degree.
 */
export class Responses {
  /** The mean of supply and return that meets the target, whatever the drop between them. */
  meanWaterC: f64 = 0
  private section: Section
  private toWater: Field
  private toLower: Field
  /** Antisymmetric, so it moves no mean and no flow: only the ripple. */
  private toDrop: Field

  constructor(section: Section) {
    this.section = section
    this.toWater = new Field(section)
    this.toLower = new Field(section)
    this.toDrop = new Field(section)
  }

  /** One pass is enough unless heat rises into the floor from below, where the coefficient is not a constant. */
  aimAt(targetSurfaceC: f64): Status {
    const floor = this.section.floor
    const target = targetSurfaceC - floor.airAboveC
    if (!isFinite(target)) return Status.NoWaterTemperature
    const lower = floor.lowerOffset
    let below = HEATED_CEILING_COEFFICIENT
    for (let pass = 1; pass <= MOST_PASSES; pass++) {
      this.section.setExchange(floorCoefficient(target), below)
      let status = this.toWater.solve(1, 1, 0)
      if (status === Status.Success) status = this.toLower.solve(0, 0, 1)
      if (status !== Status.Success) return status

      const water = (target - lower * this.toLower.meanSurface) / this.toWater.meanSurface
      if (!(this.toWater.meanSurface > 0 && isFinite(water))) return Status.NoWaterTemperature
      this.meanWaterC = floor.airAboveC + water
      const underside = water * this.toWater.meanUnderside + lower * this.toLower.meanUnderside
      const lawBelow = ceilingCoefficient(underside - lower)
      if (mismatch(below, lawBelow) <= EXCHANGE_TOLERANCE) return this.toDrop.solve(0.5, -0.5, 0)
      below = lawBelow
    }
    return Status.ExchangeDisagrees
  }

  /** Writes the faces and the heat at these water temperatures into a field, without solving it. */
  estimate(field: Field, supplyC: f64, returnC: f64): void {
    const floor = this.section.floor
    const water = (supplyC + returnC) / 2 - floor.airAboveC
    const lower = floor.lowerOffset
    const drop = supplyC - returnC
    const toWater = this.toWater
    const toLower = this.toLower
    field.pipeHeat = water * toWater.pipeHeat + lower * toLower.pipeHeat
    field.returnHeat = field.pipeHeat / 2 + drop * this.toDrop.returnHeat
    field.heatUp = water * toWater.heatUp + lower * toLower.heatUp
    field.heatDown = field.pipeHeat - field.heatUp
    field.meanSurface = water * toWater.meanSurface + lower * toLower.meanSurface
    field.meanScreedTop = water * toWater.meanScreedTop + lower * toLower.meanScreedTop
    for (let point = 0; point < field.surface.length; point++) {
      field.surface[point] =
        water * toWater.surface[point] + lower * toLower.surface[point] + drop * this.toDrop.surface[point]
    }
  }
}
