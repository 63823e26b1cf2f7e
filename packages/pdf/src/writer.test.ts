/*
 * Writes small documents with writePdf and reads their page texts back, to check the letters, the
 * replaced signs and the refusal to load images.
 */
import { pdfPageTexts } from '@marlox/testing/pdf'
import { expect, test } from 'vitest'
import { writePdf } from './writer.ts'

test('writes Russian text in its own face, plain and bold', async () => {
  const bytes = await writePdf({ content: ['Расчёт', { text: 'Ø400', bold: true, pageBreak: 'before' }] })
  expect(await pdfPageTexts(bytes)).toEqual(['Расчёт', 'Ø400'])
})

// The и and its separate breve must come back as the single letter й, which normalisation composes
// before the signs are replaced.
test('tells by like signs what its face lacks, also in a table and in a drawing', async () => {
  const svg = '<svg width="90" height="20"><text y="15">∟50 → и\u0306</text></svg>'
  const bytes = await writePdf({ content: ['⌀25', { table: { body: [['∠63']] } }, { svg }] })
  expect((await pdfPageTexts(bytes))[0]).toMatch(/^Ø25 L63 L50\s+›\s+й$/)
})

test.each(['http://127.0.0.1:9/plan.png', 'plan.png'])('does not read %s for a document', async plan => {
  await expect(writePdf({ content: [{ image: 'plan' }], images: { plan } })).rejects.toThrow(/denied/i)
})
