// Fails unless every document that the reference links to is there and is a PDF file.
import { closeSync, existsSync, openSync, readFileSync, readSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { referenceDocuments } from './runtime-paths.ts'

const index = join(referenceDocuments, 'index.json')
if (existsSync(index)) {
  const links: Record<string, string> = JSON.parse(readFileSync(index, 'utf8'))
  for (const document of new Set(Object.values(links).map(link => link.replace(/#.*/, '')))) {
    const file = openSync(join(dirname(referenceDocuments), document), 'r')
    const start = Buffer.alloc(5)
    readSync(file, start)
    closeSync(file)
    if (start.toString() !== '%PDF-') throw new Error(`Not a PDF file: ${document}`)
  }
}
