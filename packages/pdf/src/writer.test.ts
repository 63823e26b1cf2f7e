import { pdfPageTexts } from '@marlox/testing/pdf'
import { expect, test } from 'vitest'
import { writePdf } from './writer.ts'

test('writes Russian text in its own face, plain and bold', async () => {
  const bytes = await writePdf({ content: ['Расчёт', { text: 'Ø400', bold: true, pageBreak: 'before' }] })
  expect(await pdfPageTexts(bytes)).toEqual(['Расчёт', 'Ø400'])
})

test.each(['http://127.0.0.1:9/plan.png', 'plan.png'])('does not read %s for a document', async plan => {
  await expect(writePdf({ content: [{ image: 'plan' }], images: { plan } })).rejects.toThrow(/denied/i)
})
