/*
 * Checks the short estimate of water cooling against a simulation that follows the water along the
 * contour step by step. The simulation takes its heat flows from the compiled solver, made linear
 * around the designed supply and return, and gives the share of the calculated heat that reaches
 * the room. Each case first lets the selection choose the water and requires that share to be high
 * enough. It then widens the drop around the same mean and requires the estimate and the
 * simulation to give the same verdict.
 */
import { expect, test } from 'vitest'
import { compileSectionModule } from '../../compile-module.ts'
import type { SectionInput } from '../contract.ts'
import { loadModuleBackend } from '../module/module-backend.ts'
import { FREE_SELECTION, PLAIN_FLOOR } from '../testing/floors.ts'
import type { LayingPattern } from './contour-layout.ts'
import { isWaterTooCool } from './water-cooling.ts'

const module = await loadModuleBackend(await compileSectionModule())

const STEPS = 50

/** The share of its calculated heat that a room gets from water that is followed along the contour. */
function followedShare(input: SectionInput, layout: LayingPattern): number {
  // Heat per metre from the supply pipe, from the return pipe and up into the room, in the order
  // that `figure` indexes below.
  const heatAt = (supplyC: number, returnC: number) => {
    const { pipeHeatWm, returnHeatWm, heatAboveWm } = module.calculate({ ...input, supplyC, returnC }).result!
    return [pipeHeatWm - returnHeatWm, returnHeatWm, heatAboveWm] as const
  }
  const { supplyC, returnC } = input
  // The two warmer sections differ by exactly one degree, so their differences from the first are
  // slopes per degree.
  const [designed, warmerSupply, warmerReturn] = [
    heatAt(supplyC, returnC),
    heatAt(supplyC + 1, returnC),
    heatAt(supplyC, returnC + 1),
  ]
  const heat = (figure: 0 | 1 | 2, towardsC: number, backC: number) =>
    designed[figure] +
    (warmerSupply[figure] - designed[figure]) * (towardsC - supplyC) +
    (warmerReturn[figure] - designed[figure]) * (backC - returnC)
  // Scaled so that water giving off the designed heat at every step would arrive at exactly
  // `returnC`.
  const dropPerWatt = (supplyC - returnC) / (designed[0] + designed[1]) / STEPS

  const towards = Array.from({ length: STEPS }, () => supplyC)
  // In a serpentine both names hold the same array, and the identity checks below rely on that:
  // neighbouring pipes carry water of about the same temperature.
  const back = layout === 'spiral' ? Array.from({ length: STEPS }, () => returnC) : towards
  // Each pass needs the neighbour's temperatures from the pass before, so the profiles are
  // repeated until they settle.
  for (let round = 0; round < 200; round++) {
    let waterC = supplyC
    for (let step = 0; step < STEPS; step++) {
      const givenWm = heat(0, waterC, back[step]!) + (back === towards ? heat(1, waterC, waterC) : 0)
      waterC -= givenWm * dropPerWatt
      towards[step] = waterC
    }
    if (back === towards) continue
    // The return starts at the inner end with the water the supply left there, and runs back
    // beside it. Hence the falling index and the `waterC` carried over.
    for (let step = STEPS - 1; step >= 0; step--) {
      waterC -= heat(1, towards[step]!, waterC) * dropPerWatt
      back[step] = waterC
    }
  }
  const roomHeatWm = towards.reduce((sum, waterC, step) => sum + heat(2, waterC, back[step]!), 0) / STEPS
  return roomHeatWm / designed[2]
}

const LAMINATE = { kind: 'laminate', thicknessMm: 12 } as const

test.each<[string, Partial<SectionInput>, number, LayingPattern]>([
  ['tile and a small load', { covering: { kind: 'tile', thicknessMm: 11 } }, 25, 'spiral'],
  ['the same as a serpentine', { covering: { kind: 'tile', thicknessMm: 11 } }, 25, 'serpentine'],
  ['laminate over close pipes', { covering: LAMINATE, spacingMm: 100 }, 25, 'spiral'],
  ['laminate over wide pipes', { covering: LAMINATE, spacingMm: 300 }, 40, 'spiral'],
  ['frost under a bare floor', { airBelowC: -28, spacingMm: 300 }, 10, 'spiral'],
  ['the ground', { lowerBoundary: 'ground', outdoorC: -28, insulationMm: 30 }, 25, 'spiral'],
])('the chosen water brings a room its heat: %s', (_, change, loadWm2, layout) => {
  const floor = { ...PLAIN_FLOOR, ...change }
  // With pipe and spacing fixed, the selection is left to work on the water temperatures.
  const auto = { ...FREE_SELECTION.auto, pipe: false, spacing: false }
  const { selected, result } = module.select(floor, { ...FREE_SELECTION, auto, areaM2: 8, loadWm2, layout })
  expect(selected!.returnC).toBeGreaterThan(result!.meanSurfaceAboveC)
  expect(followedShare({ ...floor, ...selected }, layout)).toBeGreaterThan(0.915)

  // Water is refused where the room would really go cold, and only there.
  const meanC = (selected!.supplyC + selected!.returnC) / 2
  // A drop of 15 °C around the chosen mean: 40 °C would become 47.5 and 32.5.
  const tooLarge = { ...floor, supplyC: meanC + 7.5, returnC: meanC - 7.5 }
  // 0.92 is the counterpart of the 0.08 that `isWaterTooCool` lets go missing; both must change
  // together.
  expect(isWaterTooCool(tooLarge, module.calculate(tooLarge).result!, layout)).toBe(
    followedShare(tooLarge, layout) < 0.92,
  )
})
