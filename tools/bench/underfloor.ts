/** The compiled section solver beside the built-in one, and the time of an automatic choice. */

import { compileSectionModule } from '@marlox/underfloor-core/compile-module'
import { loadModuleBackend } from '../../packages/underfloor-core/src/module/module-backend.ts'
import { calculateSection } from '../../packages/underfloor-core/src/section/calculate-section.ts'
import {
  FREE_SELECTION,
  HEAVY_FLOOR,
  PLAIN_FLOOR,
} from '../../packages/underfloor-core/src/testing/floors.ts'

const module = await loadModuleBackend(await compileSectionModule())

function timed<Value>(work: () => Value): [seconds: number, value: Value] {
  const start = performance.now()
  const value = work()
  return [(performance.now() - start) / 1000, value]
}

const columns = (name: string, cells: (string | number)[]) =>
  console.log(name.padEnd(28) + cells.map(cell => String(cell).padStart(16)).join(''))

// A worker's first answer comes before the engine has optimised the module's code.
const [firstSeconds] = timed(() => module.calculate(PLAIN_FLOOR))
console.log(`The module's first answer takes ${firstSeconds.toFixed(3)} s\n`)

columns('one section', ['cells', 'built-in, s', 'module, s', 'times (aim 10)', 'apart, °C'])
for (const [name, floor] of [
  ['default', PLAIN_FLOOR],
  ['spacing 400', { ...PLAIN_FLOOR, spacingMm: 400 }],
  ['heavy', HEAVY_FLOOR],
] as const) {
  const [moduleSeconds, compiled] = timed(() => module.calculate(floor).result!)
  const [builtInSeconds, builtIn] = timed(() => calculateSection(floor).result!)
  const differences = compiled.profile.map(
    (point, index) => point.temperatureC - builtIn.profile[index]!.temperatureC,
  )
  columns(name, [
    compiled.cells,
    builtInSeconds.toFixed(2),
    moduleSeconds.toFixed(3),
    (builtInSeconds / moduleSeconds).toFixed(0),
    Math.max(...differences.map(Math.abs)).toExponential(1),
  ])
}

console.log()
columns('free choice by the module', ['variants', 'inverse solves', 'full checks', 'seconds', 'allowed'])
const tooLarge = { ...FREE_SELECTION, areaM2: 400 }
for (const [name, floor, selection, allowedSeconds] of [
  ['default', PLAIN_FLOOR, FREE_SELECTION, 2],
  ['default, no variant fits', PLAIN_FLOOR, tooLarge, 5],
  ['heavy', HEAVY_FLOOR, FREE_SELECTION, 10],
  ['heavy, no variant fits', HEAVY_FLOOR, tooLarge, 10],
] as const) {
  const [seconds, stats] = timed(() => module.select(floor, selection).stats!)
  columns(name, [stats.variants, stats.thermalFits, stats.verifications, seconds.toFixed(2), allowedSeconds])
}
