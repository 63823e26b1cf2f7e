/** Signs of names and numbers that the writer's own face lacks, and those that read alike. */
const LIKENESSES: Record<string, string> = {
  '\u202f': '\u00a0',
  '⌀': 'Ø',
  '∅': 'Ø',
  '∟': 'L',
  '∠': 'L',
  '→': '›',
  '←': '‹',
}
const LACKING = new RegExp(`[${Object.keys(LIKENESSES).join('')}]`, 'g')

/** The text in signs that the writer's own face has; a letter and its accent, typed apart, become one. */
export function printable(text: string): string {
  return text.normalize('NFC').replace(LACKING, sign => LIKENESSES[sign]!)
}
