import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'

/** A document of blank pages of A4, each with a black square; a protected one asks for a password. */
export function pdfDocument(pageCount: number, isProtected = false): Buffer {
  const pages = Array.from({ length: pageCount }, (_, index) => 4 + index)
  const secret = '00'.repeat(32)
  const objects = [
    '<</Type /Catalog /Pages 2 0 R>>',
    `<</Type /Pages /Count ${pageCount} /Kids [${pages.map(page => `${page} 0 R`).join(' ')}]>>`,
    '<</Length 20>>\nstream\n100 100 200 200 re f\nendstream',
    ...pages.map(() => '<</Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 3 0 R>>'),
    `<</Filter /Standard /V 1 /R 2 /P -4 /O <${secret}> /U <${secret}>>>`,
  ]
  const offsets: number[] = []
  let text = '%PDF-1.4\n'
  objects.forEach((object, index) => {
    offsets.push(text.length)
    text += `${index + 1} 0 obj\n${object}\nendobj\n`
  })
  const rows = offsets.map(offset => `${String(offset).padStart(10, '0')} 00000 n \n`).join('')
  const encryption = isProtected ? `/Encrypt ${objects.length} 0 R /ID [<00> <00>]` : ''
  return Buffer.from(
    `${text}xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${rows}` +
      `trailer\n<</Size ${objects.length + 1} /Root 1 0 R ${encryption}>>\nstartxref\n${text.length}\n%%EOF\n`,
  )
}

/** In points from the lower left corner of the page. */
export interface PlacedText {
  text: string
  left: number
  right: number
  baseline: number
  size: number
}

/** A document as a reader that is not ours finds it. */
export async function readPdf(bytes: Uint8Array): Promise<{ box: number[]; texts: PlacedText[] }[]> {
  const task = getDocument({ data: new Uint8Array(bytes), verbosity: 0 })
  const pdf = await task.promise
  const pages = await Promise.all(
    Array.from({ length: pdf.numPages }, async (_, index) => {
      const page = await pdf.getPage(index + 1)
      const { items } = await page.getTextContent()
      const texts = items.flatMap(item => {
        if (!('str' in item) || !item.str.trim()) return []
        const [size, , , , left, baseline] = item.transform
        return { text: item.str, left, right: left + item.width, baseline, size }
      })
      return { box: page.view, texts }
    }),
  )
  await task.destroy()
  return pages
}

/** The text of each page, its pieces parted by blanks. */
export async function pdfPageTexts(bytes: Uint8Array): Promise<string[]> {
  return (await readPdf(bytes)).map(({ texts }) => texts.map(({ text }) => text).join(' '))
}
