/*
 * Holds the stored character widths to the font itself. One test takes the face from a PDF
 * document of the writer and compares a table built from it with the JSON snapshot that
 * `reportTextWidth` reads; the other measures sample strings with that stored table.
 */
import { loadPdfWriter } from '@marlox/pdf/writer'
import { expect, test } from 'vitest'
import { reportTextWidth } from './report-text.ts'

interface Face {
  unitsPerEm: number
  characterSet: number[]
  glyphForCodePoint(code: number): { advanceWidth: number }
  getGlyph(id: number): { advanceWidth: number }
}

async function embeddedFace(): Promise<Face> {
  const writer = await loadPdfWriter()
  const document = await writer.createPdf({ content: '' }).getStream()
  return (document as unknown as { provideFont(name: string): { font: Face } }).provideFont('Roboto').font
}

// After an update of the writer, `vitest --update` on this file writes the table anew.
test('the table of widths is that of the face which the writer embeds', async () => {
  const face = await embeddedFace()
  const widths = face.characterSet.map(code => [
    String.fromCodePoint(code),
    face.glyphForCodePoint(code).advanceWidth,
  ])
  const table = {
    unitsPerEm: face.unitsPerEm,
    fallback: face.getGlyph(0).advanceWidth,
    widths: Object.fromEntries(widths),
  }
  // Without the `u` flag the pattern sees UTF-16 units, so a character beyond 0xFFFF becomes two
  // escapes, which JSON reads back as one character.
  const escaped = JSON.stringify(table).replace(
    /[^ -~а-яё]/gi,
    unit => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )
  await expect(`${escaped}\n`).toMatchFileSnapshot('./roboto-metrics.json')
})

test.each([
  ['', 0],
  ['0123456789', 11_510],
  ['ам — 5%', 1114 + 1519 + 508 + 1599 + 508 + 1151 + 1500],
  ['\u202f', 908],
  ['🪚', 908],
])('%j is %i font units wide', (text, units) => {
  // A size equal to the units per em cancels the division, leaving the plain sum of advances.
  expect(reportTextWidth(text, 2048)).toBe(units)
})
