/*
 * Searches spacings, pipes and drops for a variant that passes the checks, and stops at the first
 * success. Each pair of pipe and spacing gets one section, which the responses and the field share
 * while its drops are tried from the largest down. When the supply is to be fitted, a linear
 * estimate screens each drop and only those that pass get the full calculation; otherwise each
 * drop on a usable mesh goes straight to it. The floor and the water temperatures are changed in
 * place, so after success they describe the chosen variant.
 */
import { agreeExchange, surfaceOffsetForLoad } from '../section/exchange'
import { Field } from '../section/field'
import { Floor } from '../section/floor'
import { Report } from '../section/report'
import { Section } from '../section/section'
import { Status } from '../status'
import { layContour } from './contour'
import { pressureLoss, WaterTable } from './pressure-loss'
import { Request } from './request'
import { Responses } from './responses'
import { isWaterTooCool } from './water-cooling'

/** An estimate this near to a limit does not reject a variant: the full calculation decides. */
const ESTIMATE_ALLOWANCE: f64 = 1.002

/** In the order in which a variant is held against them. */
const LIMITS: Status[] = [
  Status.RippleTooLarge,
  Status.WaterTooCool,
  Status.NoHydraulics,
  Status.PressureTooHigh,
]

function isPositive(value: f64): bool {
  return value > 0 && isFinite(value)
}

function rippleOf(surface: StaticArray<f64>): f64 {
  let lowest = surface[0]
  let highest = lowest
  for (let point = 1; point < surface.length; point++) {
    lowest = min(lowest, surface[point])
    highest = max(highest, surface[point])
  }
  return highest - lowest
}

/** Finds the first admissible variant: the widest spacing, at it the thinnest pipe, with it the largest drop. */
export class Selection {
  /** Its pipe and spacing are those under examination. */
  private floor: Floor
  private request: Request
  private water: WaterTable
  private report: Report
  private supplyC: f64 = 0
  private returnC: f64 = 0
  /** Of the first variant that met the most limits: what it lacks is what stands in the way. */
  private reason: Status = Status.Success
  private variants: i32 = 0
  private thermalFits: i32 = 0
  private verifications: i32 = 0
  private meshBuilds: i32 = 0

  constructor(floor: Floor, block: StaticArray<f64>, waterTable: StaticArray<f64>, report: Report) {
    const request = new Request(block)
    this.floor = floor
    this.request = request
    this.water = new WaterTable(waterTable, request.waterRows)
    this.report = report
  }

  run(): Status {
    const request = this.request
    if (!isPositive(request.loadWm2)) return Status.NoLoad
    if (!isPositive(request.areaM2)) return Status.NoArea
    for (let spacing = request.spacingsMm.length - 1; spacing >= 0; spacing--) {
      for (let pipe = 0; pipe < request.pipes.length; pipe += 2) {
        this.floor.spacingMm = request.spacingsMm[spacing]
        this.floor.pipeDiameterMm = request.pipes[pipe]
        this.floor.pipeWallMm = request.pipes[pipe + 1]
        if (this.findDrop()) return Status.Success
      }
    }
    return Status.NoVariant
  }

  /**
   * After a run without success, pipe, spacing and temperatures are those of the last variant
   * tried, which need not be the one that the reason belongs to.
   */
  writeTo(block: StaticArray<f64>): void {
    block[0] = this.floor.pipeDiameterMm
    block[1] = this.floor.pipeWallMm
    block[2] = this.floor.spacingMm
    block[3] = this.supplyC
    block[4] = this.returnC
    block[6] = this.variants
    block[7] = this.thermalFits
    block[8] = this.verifications
    block[9] = this.reason
    block[10] = this.meshBuilds
  }

  /** Examines every drop on one mesh, after at most one inverse calculation. */
  private findDrop(): bool {
    const request = this.request
    const section = new Section(this.floor)
    const responses = new Responses(section)
    const field = new Field(section)
    this.meshBuilds++
    // A failed mesh or inverse calculation holds for all drops of this geometry: each is still
    // counted as a variant and takes this status without being calculated.
    let geometryStatus = section.status
    if (geometryStatus === Status.Success && request.fitsSupply) {
      this.thermalFits++
      geometryStatus = responses.aimAt(this.floor.airAboveC + surfaceOffsetForLoad(request.loadWm2))
    }

    for (let drop = request.dropsC.length - 1; drop >= 0; drop--) {
      this.variants++
      this.supplyC = this.floor.supplyC
      this.returnC = this.floor.supplyC - request.dropsC[drop]
      let status = geometryStatus
      if (status === Status.Success && request.fitsSupply) status = this.fitWater(responses, field)
      if (status === Status.Success) status = this.verify(field)
      if (status === Status.Success) return true
      // The first failure is kept whatever it is. After that only a status further down the limits
      // replaces it: one that is not among them has index -1, and an equal one leaves the earlier
      // variant's reason in place.
      if (this.reason === Status.Success || LIMITS.indexOf(status) > LIMITS.indexOf(this.reason))
        this.reason = status
    }
    return false
  }

  /** Moves supply and return to the target, in hundredths of a degree, and judges the estimate of that variant. */
  private fitWater(responses: Responses, field: Field): Status {
    if (!(this.supplyC > this.returnC)) return Status.SupplyNotAboveReturn
    // Both temperatures move by the same amount, so the drop is kept. With 45 and 40 and a wanted
    // mean of 38.2374 the difference is -4.2626, which rounds to -4.26 and gives 40.74 and 35.74.
    const shift = floor((responses.meanWaterC - (this.supplyC + this.returnC) / 2) * 100 + 0.5) / 100
    this.supplyC += shift
    this.returnC += shift
    responses.estimate(field, this.supplyC, this.returnC)
    return this.checkLimits(field, ESTIMATE_ALLOWANCE)
  }

  private verify(field: Field): Status {
    const request = this.request
    this.verifications++
    let status = agreeExchange(field, this.supplyC, this.returnC)
    if (status !== Status.Success) return status
    if (request.fitsSupply) {
      // The rounded water temperatures cannot hit the target exactly, hence the tolerance in
      // degrees. With a given supply the heat upwards per width is held against the load instead:
      // 99.96 passes for a load of 100, since 0.05 is added first.
      if (abs(field.meanSurface - surfaceOffsetForLoad(request.loadWm2)) > 0.01) return Status.TargetMissed
    } else if (field.heatUp / this.floor.spacing + 0.05 < request.loadWm2) return Status.LoadNotMet
    status = this.checkLimits(field, 1)
    return status === Status.Success ? this.report.write(field) : status
  }

  /**
   * The tests must run in the order of the limits list, because the choice of the reason takes a
   * later status to mean that the earlier limits were met.
   */
  private checkLimits(field: Field, allowance: f64): Status {
    const request = this.request
    const spacing = this.floor.spacing
    // The allowance widens a limit of 2 degrees to 2.004 for an estimate and leaves it at 2 for
    // the full calculation. A negative limit in the request has become infinity and rejects
    // nothing.
    if (rippleOf(field.surface) > request.maxRippleC * allowance + 1e-6) return Status.RippleTooLarge
    const airC = this.floor.airAboveC
    if (isWaterTooCool(field, this.supplyC - airC, this.returnC - airC, request.isSerpentine, allowance))
      return Status.WaterTooCool
    const contour = layContour(request.areaM2, spacing, request.isSerpentine)
    if (!contour) return Status.NoHydraulics
    // The water also has to carry the heat that goes down, so the flow follows from the whole pipe
    // heat and not from the load.
    const powerW = (request.areaM2 * field.pipeHeat) / spacing
    const lossPa = pressureLoss(
      contour,
      this.water,
      powerW,
      2 * this.floor.boreRadius,
      this.supplyC,
      this.returnC,
    )
    if (!isFinite(lossPa)) return Status.NoHydraulics
    return lossPa > request.maxPressurePa * allowance ? Status.PressureTooHigh : Status.Success
  }
}
