/** Advance widths of Arial in parts of the font size, the greatest of each group of letters. */
const WIDTHS: [letters: RegExp, width: number][] = [
  [/[ .,:;!'|()[\]/ijltfI·\u00a0-]/, 0.33],
  [/[ЖМШЩЫЮWM№@%…—]/, 0.96],
  [/[жмшщфыюwm]/, 0.78],
  [/\p{Lu}/u, 0.72],
]

const COMMON_WIDTH = 0.56

/** The size, or the smaller one at which the line fits the room. */
export function fittedSize(line: string, size: number, room: number, style = ''): number {
  return Math.min(size, room / textWidth(line, style.split(' ')))
}

/** How wide a line is at the size 1: an estimate, since the sheets must not depend on the fonts of the machine. */
function textWidth(line: string, styles: string[]): number {
  if (styles.includes('mono')) return line.length * 0.602
  let width = 0
  for (const letter of line) width += WIDTHS.find(([letters]) => letters.test(letter))?.[1] ?? COMMON_WIDTH
  return styles.includes('bold') ? width * 1.06 : width
}
