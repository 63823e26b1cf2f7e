/*
 * Runs the compiled solver behind the SectionBackend interface. An operation follows one path:
 * numbers are written into blocks of the module's memory, an export is called, its status is
 * checked, and results are read back out. The blocks are shared by all calls on one module, so a
 * result has to be read before the next operation overwrites it. The water table is written once,
 * when the backend is made, and selections rely on it staying there.
 */
import { WATER_PROPERTIES } from '../contour/water.ts'
import type { CalculationOutcome, SectionBackend, SectionInput } from '../contract.ts'
import { SECTION_MESSAGES } from '../section/messages.ts'
import { SECTION_INPUT_BLOCK, sectionNumbers } from '../section/section-numbers.ts'
import { checkSupplyShift, DEFAULT_TARGET_SURFACE_C, NO_TARGET } from '../selection/fit-surface.ts'
import { noVariantFound, refusedSelection, SELECTION_MESSAGES } from '../selection/messages.ts'
import {
  blockOf,
  fetchSectionModule,
  instantiateSectionModule,
  readResult,
  type SectionModule,
  writeBlock,
} from './section-module.ts'
import { readSelectionOutput, writeSelectionInput } from './selection-blocks.ts'

type MessageTable = Partial<Record<number, string>>

interface ModuleBackend extends SectionBackend {
  /** With a target, supply and return are first moved until the mean surface meets it. */
  calculate(input: SectionInput, meshFactor?: number, targetSurfaceC?: number): CalculationOutcome
}

/**
 * Where both tables hold the same status, the selection text wins, because it is spread last.
 */
const ALL_MESSAGES: MessageTable = { ...SECTION_MESSAGES, ...SELECTION_MESSAGES }
const NO_VARIANT_STATUS = 13
/**
 * Found by name, so that reordering the block's list keeps the read in fit correct.
 */
const SUPPLY_SLOT = SECTION_INPUT_BLOCK.indexOf('supplyC')

function messageOf(status: number, messages: MessageTable): string {
  // A status without a text of its own still has to yield an issue, since an undefined one would
  // read as success to the callers.
  return messages[status] ?? SECTION_MESSAGES[8]
}

/** Gives the issue that keeps the input from the module, if there is one. */
function writeInput(module: SectionModule, input: SectionInput, meshFactor = 1): string | undefined {
  // Either the numbers or the issue is set. With an issue nothing is written, and the block keeps
  // the values of an earlier call.
  const { numbers, issue } = sectionNumbers(input, meshFactor)
  if (numbers)
    writeBlock(
      module,
      'section_input',
      SECTION_INPUT_BLOCK.map(name => numbers[name]),
    )
  return issue
}

export function moduleBackend(module: SectionModule): ModuleBackend {
  writeBlock(module, 'selection_water', WATER_PROPERTIES.flat())

  const calculate: ModuleBackend['calculate'] = (input, meshFactor, targetSurfaceC) => {
    const issue = writeInput(module, input, meshFactor)
    if (issue) return { issue }
    // Compared with undefined rather than tested for truth, so a target of 0 °C is still a target.
    const status =
      targetSurfaceC === undefined ? module.section_calculate() : module.section_fit(targetSurfaceC)
    return status === 0 ? { result: readResult(module) } : { issue: messageOf(status, SECTION_MESSAGES) }
  }

  return {
    calculate,
    fit(input, targetSurfaceC = DEFAULT_TARGET_SURFACE_C, freeSupply = false) {
      // Stops NaN and infinities before they reach the module; an undefined target has already
      // become the default.
      if (!Number.isFinite(targetSurfaceC)) return { issue: NO_TARGET }
      const { issue } = calculate(input, 1, targetSurfaceC)
      if (issue) return { issue }
      // section_fit leaves the moved supply in the input block. It is read before
      // checkSupplyShift, which receives calculate and could overwrite the block by calling it. An
      // input of 40 and a slot of 43.5 mean a shift of 3.5.
      const fittedSupplyC = blockOf(module, 'section_input', SECTION_INPUT_BLOCK.length)[SUPPLY_SLOT]!
      return checkSupplyShift(input, fittedSupplyC - input.supplyC, calculate, targetSurfaceC, freeSupply)
    },
    select(input, selection) {
      const issue = writeInput(module, input)
      if (issue) return { issue }
      writeSelectionInput(module, input, selection)
      const status = module.section_select()
      // Read before the status is looked at, because the stats go out with failures too.
      const { selected, stats, reason } = readSelectionOutput(module)
      if (status === 0) return { selected, result: readResult(module), stats }
      // The status only says that nothing fitted; the reason slot holds a second code that
      // explains why, and an unlisted one adds no text.
      if (status === NO_VARIANT_STATUS) return { issue: noVariantFound(ALL_MESSAGES[reason] ?? ''), stats }
      return { issue: refusedSelection(messageOf(status, ALL_MESSAGES)), stats }
    },
  }
}

/** The compiled solver, fetched from the page's origin unless its bytes are given. */
export async function loadModuleBackend(bytes?: BufferSource): Promise<ModuleBackend> {
  // A failed fetch or an incomplete module rejects here; createSectionEngine turns that into the
  // built-in solver.
  return moduleBackend(await instantiateSectionModule(bytes ?? (await fetchSectionModule())))
}
