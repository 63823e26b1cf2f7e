/**
 * Holds a fixed table of light coefficients and gives it out in two parts: row labels, and the
 * values for one group. Both parts follow the table's order, so callers can pair them by index.
 */
const WALLS = 'В наружных стенах зданий'
const LANTERNS = 'В прямоугольных и трапециевидных фонарях'

/** Light-climate coefficients m of SP 52.13330.2016, table 5.1; values for the groups 1 to 5. */
const TABLE: [opening: string, orientation: string, ...groups: number[]][] = [
  [WALLS, 'С', 1, 0.9, 1.1, 1.2, 0.8],
  [WALLS, 'СВ-СЗ', 1, 0.9, 1.1, 1.2, 0.8],
  [WALLS, 'З-В', 1, 0.9, 1.1, 1.1, 0.8],
  [WALLS, 'ЮВ-ЮЗ', 1, 0.85, 1, 1.1, 0.8],
  [WALLS, 'Ю', 1, 0.85, 1, 1.1, 0.75],
  [LANTERNS, 'С-Ю', 1, 0.9, 1.1, 1.2, 0.75],
  [LANTERNS, 'СВ-ЮЗ', 1, 0.9, 1.2, 1.2, 0.7],
  [LANTERNS, 'В-З', 1, 0.9, 1.1, 1.2, 0.7],
  ['В фонарях типа «Шед»', 'С', 1, 0.9, 1.2, 1.2, 0.7],
  ['В зенитных фонарях', '-', 1, 0.9, 1.2, 1.2, 0.75],
]

export const lightCoefficientRows = TABLE.map(([opening, orientation]) => ({ opening, orientation }))

/** One coefficient for each of the rows. */
export function lightCoefficients(group: number): number[] {
  // Groups count from 1: group 4 reads index 3, which is 1.2 in the first row. The cast hides the
  // undefined that a group outside 1 to 5 would give.
  return TABLE.map(([, , ...groups]) => groups[group - 1] as number)
}
