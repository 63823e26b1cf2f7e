/*
 * Packs a selection request into a flat block of doubles and unpacks the answer. The first eight
 * slots hold three list lengths and the scalar settings, then come the lists at fixed offsets, and
 * two limits close the block. Slot positions are an agreement with the module, so both sides must
 * change together.
 */
import { PRESSURE_LIMIT_PA } from '../contour/hydraulics.ts'
import type { PipeLoop } from '../contour/pipe-loop.ts'
import { WATER_PROPERTIES } from '../contour/water.ts'
import type { SelectionRequest } from '../contract.ts'
import { cleaned } from '../numbers.ts'
import { selectionCandidates } from '../selection/candidates.ts'
import { blockOf, type SectionModule, writeBlock } from './section-module.ts'

/** Of the input block, as `assembly/selection/request.ts` reads it. */
const INPUT_SLOTS = 32
/**
 * Pipes take slots 8 to 17, two each, so five fit. Five spacings fit in 18 to 22 and seven drops
 * in 23 to 29.
 */
const PIPES_SLOT = 8
const SPACINGS_SLOT = 18
const DROPS_SLOT = 23
const LIMITS_SLOT = 30
const OUTPUT_SLOTS = 11

export function writeSelectionInput(
  module: SectionModule,
  loop: PipeLoop,
  selection: SelectionRequest,
): void {
  // An absent area or load is sent as 0, because the block has no way to express undefined.
  const { auto, areaM2 = 0, loadWm2 = 0, maxRippleC, layout } = selection
  const { pipes, spacings, drops } = selectionCandidates(loop, auto)
  const block = new Float64Array(INPUT_SLOTS)
  // The lengths come first because unused list slots stay 0 and would otherwise look like values.
  // An unlimited ripple is sent as -1.
  block.set([
    pipes.length,
    spacings.length,
    drops.length,
    auto.supply ? 1 : 0,
    areaM2,
    loadWm2,
    maxRippleC === 'unlimited' ? -1 : maxRippleC,
    layout === 'serpentine' ? 1 : 0,
  ])
  // A list with more values than slots is refused, and does not run into the next one.
  const pipeNumbers = pipes.flatMap(pipe => [pipe.pipeDiameterMm, pipe.pipeWallMm])
  // Six pipes would need twelve slots of the ten here, and set throws a RangeError.
  block.subarray(PIPES_SLOT, SPACINGS_SLOT).set(pipeNumbers)
  block.subarray(SPACINGS_SLOT, DROPS_SLOT).set(spacings)
  block.subarray(DROPS_SLOT, LIMITS_SLOT).set(drops)
  block.set([WATER_PROPERTIES.length, PRESSURE_LIMIT_PA], LIMITS_SLOT)
  writeBlock(module, 'selection_input', block)
}

/**
 * The values are copied out as numbers, so they outlast the view.
 */
export function readSelectionOutput(module: SectionModule) {
  const block = blockOf(module, 'selection_output', OUTPUT_SLOTS)
  return {
    selected: {
      pipeDiameterMm: block[0]!,
      pipeWallMm: block[1]!,
      spacingMm: block[2]!,
      supplyC: cleaned(block[3]!),
      returnC: cleaned(block[4]!),
    },
    stats: { variants: block[6]!, thermalFits: block[7]!, verifications: block[8]!, meshBuilds: block[10]! },
    reason: block[9]!,
  }
}
