const walls = 'В наружных стенах зданий'
const lanterns = 'В прямоугольных и трапециевидных фонарях'

/** Light-climate coefficients m of SP 52.13330.2016, table 5.1; values for the groups 1 to 5. */
const table: [opening: string, orientation: string, ...groups: number[]][] = [
  [walls, 'С', 1, 0.9, 1.1, 1.2, 0.8],
  [walls, 'СВ-СЗ', 1, 0.9, 1.1, 1.2, 0.8],
  [walls, 'З-В', 1, 0.9, 1.1, 1.1, 0.8],
  [walls, 'ЮВ-ЮЗ', 1, 0.85, 1, 1.1, 0.8],
  [walls, 'Ю', 1, 0.85, 1, 1.1, 0.75],
  [lanterns, 'С-Ю', 1, 0.9, 1.1, 1.2, 0.75],
  [lanterns, 'СВ-ЮЗ', 1, 0.9, 1.2, 1.2, 0.7],
  [lanterns, 'В-З', 1, 0.9, 1.1, 1.2, 0.7],
  ['В фонарях типа «Шед»', 'С', 1, 0.9, 1.2, 1.2, 0.7],
  ['В зенитных фонарях', '-', 1, 0.9, 1.2, 1.2, 0.75],
]

export const lightCoefficientRows = table.map(([opening, orientation]) => ({ opening, orientation }))

/** One coefficient for each of the rows. */
export function lightCoefficients(group: number): number[] {
  return table.map(([, , ...groups]) => groups[group - 1] as number)
}
