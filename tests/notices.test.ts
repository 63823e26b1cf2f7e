import { globSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { projectRoot } from '@marlox/testing'
import { expect, test } from 'vitest'

test.each([
  ['main.licenses.txt', ['yauzl/LICENSE']],
  ['node.licenses.txt', ['node/LICENSE']],
  ['site/portal/licenses.txt', ['next/license.md', 'react/LICENSE', 'lucide-react/LICENSE']],
  // A font, a package within a package, one that only a worker holds, fonts that come as data without their licence, a
  // compiled module, and a worker that is a file.
  ['site/thermal/licenses.txt', ['@expo-google-fonts/arimo/LICENSE_FONT', 'pdfkit/LICENSE']],
  [
    'site/cutting/licenses.txt',
    ['dexie/LICENSE', 'dexie/NOTICE', 'pdfmake/LICENSE', '../packages/pdf/src/roboto/LICENSE.txt'],
  ],
  ['site/underfloor/licenses.txt', ['assemblyscript/LICENSE', 'assemblyscript/NOTICE']],
  ['site/ventilation/licenses.txt', ['three/LICENSE', 'pdfjs-dist/LICENSE']],
])('%s holds the notices of what lies beside it', (file, names) => {
  const text = readFileSync(join(projectRoot, 'dist/app', file), 'utf8')
  const packages = join(projectRoot, 'node_modules')
  const notices = globSync(names, { cwd: packages })
  expect(notices).toHaveLength(names.length)
  for (const notice of notices) expect(text).toContain(readFileSync(join(packages, notice), 'utf8').trim())
})

test('a library that came within another one without its licence is named', () => {
  expect(readFileSync(join(projectRoot, 'dist/app/site/thermal/licenses.txt'), 'utf8')).toMatch(/^buffer$/m)
})
