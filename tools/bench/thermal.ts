/**
 * Time of the whole analysis of a ten-layer wall with its 60-month moisture history, beside a million exponentials on
 * the same machine.
 */
import { analyseEnvelope, findCatalogueMaterial } from '@marlox/thermal-core'
import { layer, wall as wallOf } from '../../packages/thermal-core/src/testing/construction.ts'
import { medianMs } from '../timing.ts'

const wall = wallOf(
  (
    [
      ['gypsum-board', 12.5],
      ['osb', 12],
      ['mineral-wool-40', 100],
      ['aerated-d500', 300],
      ['eps-20', 100],
      ['brick-solid', 250],
      ['mineral-wool-80', 50],
      ['brick-hollow', 120],
      ['xps-30', 50],
      ['cement-plaster', 20],
    ] as const
  ).map(([id, thicknessMm]) => layer(id, thicknessMm, { material: findCatalogueMaterial(id) })),
)

/**
 * The same loop as in the thermal page's bench, so the figures of Node and the browser can be
 * compared. Returning the sum keeps the work from being dropped as unused.
 */
function exponentials(): number {
  let sum = 0
  for (let index = 0; index < 1_000_000; index++) sum += Math.exp(-5330 / (208 + (index % 110)))
  return sum
}

/**
 * This must be the first analysis in the process: it includes the compiling of the code, which the
 * median below no longer shows.
 */
const startedAt = performance.now()
const { moistureHistory } = analyseEnvelope(wall)
const firstMs = performance.now() - startedAt
// In a wall that stays dry the moisture history would be too little work to stand for the whole
// analysis.
if (!moistureHistory.totalKgM2.some(amount => amount > 0)) throw new Error('The wall must collect moisture.')

console.log(`thermal: first analysis ${firstMs.toFixed(1)} ms`)
console.log(`thermal: analysis       ${medianMs(() => analyseEnvelope(wall)).toFixed(1)} ms`)
console.log(`thermal: exponentials   ${medianMs(exponentials).toFixed(1)} ms`)
