/** A document of blank pages of A4, each with a black square; a protected one asks for a password. */
export function pdfDocument(pageCount: number, isProtected = false): Buffer {
  // Objects 1 to 3 are the catalogue, the page tree and the shared content, so pages start at 4:
  // three pages are 4, 5 and 6.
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
    // Taken before the object is appended. String length equals the byte offset because the text
    // is plain ASCII.
    offsets.push(text.length)
    text += `${index + 1} 0 obj\n${object}\nendobj\n`
  })
  const rows = offsets.map(offset => `${String(offset).padStart(10, '0')} 00000 n \n`).join('')
  // The encryption dictionary is the last object, so the count is its number. Without protection
  // it stays in the document unreferenced.
  const encryption = isProtected ? `/Encrypt ${objects.length} 0 R /ID [<00> <00>]` : ''
  return Buffer.from(
    `${text}xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${rows}` +
      `trailer\n<</Size ${objects.length + 1} /Root 1 0 R ${encryption}>>\nstartxref\n${text.length}\n%%EOF\n`,
  )
}
