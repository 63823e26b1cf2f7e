/*
 * Turns a solved field into sixteen figures in a fixed order and two profiles along the spacing.
 * The field holds temperatures as offsets from the room air, so the air temperature is added back
 * on the way out. The figures are overwritten in place, while both profiles are new arrays after
 * each write. The check for finite values comes last, so a write that ends in NotFinite has
 * already replaced the earlier results.
 */
import { Status } from '../status'
import { Field } from './field'

/** The output block and the two profiles, as the page reads them. */
export class Report {
  figures: StaticArray<f64> = new StaticArray<f64>(16)
  /** Pairs of a place, mm, and a temperature. */
  surfaceProfile: StaticArray<f64> = new StaticArray<f64>(0)
  screedProfile: StaticArray<f64> = new StaticArray<f64>(0)

  write(field: Field): Status {
    const section = field.section
    const airC = section.floor.airAboveC
    const points = field.surface.length
    const figures = this.figures
    figures[0] = airC + field.surface[0]
    figures[1] = airC + field.surface[points - 1]
    // The mirror image of the spacing holds the other halves of both pipes.
    figures[2] = 2 * field.heatUp
    figures[3] = 2 * field.heatDown
    figures[4] = 2 * field.pipeHeat
    figures[5] = field.balance
    figures[6] = airC + field.meanSurface
    figures[7] = airC + field.meanUnderside
    figures[8] = section.coefficientAbove
    figures[9] = section.coefficientBelow
    figures[10] = field.exchangePasses
    figures[11] = section.matrix.cells
    figures[12] = field.iterations
    figures[13] = points
    figures[14] = 2 * field.returnHeat
    figures[15] = airC + field.meanScreedTop
    this.surfaceProfile = pairsOf(field, field.surface)
    this.screedProfile = pairsOf(field, field.screedTop)
    const isSound = allFinite(figures) && allFinite(this.surfaceProfile) && allFinite(this.screedProfile)
    return isSound ? Status.Success : Status.NotFinite
  }
}

function pairsOf(field: Field, offsets: StaticArray<f64>): StaticArray<f64> {
  const section = field.section
  const pairs = new StaticArray<f64>(2 * offsets.length)
  for (let column = 0; column < section.columns; column++)
    pairs[2 * column + 2] = section.mesh.x.centre(column) * 1000
  // Place 0 is left at the array's initial zero, the first end of the spacing. Three columns
  // therefore need five offsets: one at 0, three at the centres and one at the full spacing.
  pairs[pairs.length - 2] = section.floor.spacingMm
  for (let point = 0; point < offsets.length; point++)
    pairs[2 * point + 1] = section.floor.airAboveC + offsets[point]
  return pairs
}

function allFinite(values: StaticArray<f64>): bool {
  return values.every(value => isFinite(value))
}
