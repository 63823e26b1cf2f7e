// Fails unless every document that the reference links to is there and is a PDF file.
import { existsSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

const [folder = 'data/settlements/documents'] = process.argv.slice(2)
const links: Record<string, string> = JSON.parse(readFileSync(join(folder, 'index.json'), 'utf8'))
for (const document of new Set(Object.values(links).map(link => link.replace(/#.*/, '')))) {
  const file = join(dirname(folder), document)
  if (existsSync(file) && readFileSync(file).subarray(0, 5).toString() === '%PDF-') continue
  console.error(`No PDF document: ${file}`)
  process.exitCode = 1
}
