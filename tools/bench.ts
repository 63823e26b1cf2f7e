// Runs the benchmarks one after the other, or those whose names are given: `npm run bench thermal start`.
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { build } from './build.ts'
import { projectRoot, run } from './project.ts'

const folder = join(projectRoot, 'tools/bench')
const named = process.argv.slice(2)
const known = readdirSync(folder)
  .filter(file => file.endsWith('.ts'))
  .map(file => file.slice(0, -3))
if (!named.every(name => known.includes(name))) {
  console.error(`Name some of the benchmarks: ${known.join(', ')}`)
  process.exit(1)
}

await build()
for (const name of named.length > 0 ? named : known) {
  console.log(`\n${name}`)
  await run(process.execPath, [join(folder, `${name}.ts`)])
}
