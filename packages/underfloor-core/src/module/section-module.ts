/*
 * Loads the WebAssembly module and translates between its memory and JavaScript values. Bytes are
 * fetched or supplied, instantiated with two maths imports and checked for the listed exports.
 * After that, blockOf is the one way into memory: writeBlock stores inputs through it, and
 * readResult copies the outputs into ordinary objects. Those objects stay valid when a later
 * operation changes or grows the memory.
 */
import type { SectionProfilePoint, SectionResult } from '../section/section-result.ts'

/** The byte offsets of the blocks of doubles that are exchanged in the module's memory. */
type Block =
  | 'section_input'
  | 'section_output'
  | 'section_profile'
  | 'section_screed_profile'
  | 'selection_input'
  | 'selection_output'
  | 'selection_water'

/** What `assembly/index.ts` exports. Every operation gives a status, 0 for success. */
export interface SectionModule extends Record<Block, () => number> {
  /**
   * Growing replaces its buffer, so the buffer has to be taken from here afresh and not kept.
   */
  memory: WebAssembly.Memory
  section_calculate(): number
  section_fit(targetSurfaceC: number): number
  section_select(): number
}

/**
 * Checked at load, so that a module lacking one of these is refused at once and not at the first
 * call that needs it.
 */
const REQUIRED_FUNCTIONS = [
  'section_calculate',
  'section_fit',
  'section_screed_profile',
  'selection_input',
  'selection_output',
  'selection_water',
  'section_select',
]

/** The first slots of the output block. */
const OUTPUT_FIELDS = [
  'supplySurfaceC',
  'returnSurfaceC',
  'heatAboveWm',
  'heatBelowWm',
  'pipeHeatWm',
  'balanceRelative',
  'meanSurfaceAboveC',
  'meanSurfaceBelowC',
  'coefficientAboveWm2K',
  'coefficientBelowWm2K',
  'exchangeIterations',
  'cells',
  'iterations',
] as const
/**
 * Slots 0 to 12 belong to OUTPUT_FIELDS by position; these three follow directly, so a field added
 * to that list shifts them.
 */
const PROFILE_POINTS_SLOT = 13
const RETURN_HEAT_SLOT = 14
const MEAN_SCREED_SLOT = 15

export async function fetchSectionModule(): Promise<ArrayBuffer> {
  // Written there by `compile-module.ts`; the page's bundler ships it as an asset.
  const reply = await fetch(new URL('../../dist/underfloor-section.wasm', import.meta.url))
  // fetch resolves for a 404 as well, and its body would otherwise be handed on as if it were the
  // module.
  if (!reply.ok) throw new Error(`The section module was answered with status ${reply.status}`)
  return reply.arrayBuffer()
}

export async function instantiateSectionModule(bytes: BufferSource): Promise<SectionModule> {
  // The names under env must match the module's imports, or instantiation rejects.
  const { instance } = await WebAssembly.instantiate(bytes, { env: { pow: Math.pow, log10: Math.log10 } })
  const { exports } = instance
  const isComplete =
    exports.memory instanceof WebAssembly.Memory &&
    REQUIRED_FUNCTIONS.every(name => typeof exports[name] === 'function')
  if (!isComplete) throw new Error('The section module lacks an export')
  // The exports are typed loosely, so this cast rests on the check above.
  return exports as unknown as SectionModule
}

/** A view that holds until the next operation, which may grow the memory. */
export function blockOf(module: SectionModule, block: Block, slots: number): Float64Array {
  // Calling the block's export gives a byte offset, while slots counts doubles of 8 bytes.
  // Float64Array throws when the offset is not a multiple of 8 or the range leaves the memory.
  return new Float64Array(module.memory.buffer, module[block](), slots)
}

export function writeBlock(module: SectionModule, block: Block, values: ArrayLike<number>): void {
  blockOf(module, block, values.length).set(values)
}

function readProfile(module: SectionModule, block: Block, points: number): SectionProfilePoint[] {
  // Position and temperature alternate, so point 2 sits in slots 4 and 5, and 3 points take 6
  // slots.
  const pairs = blockOf(module, block, 2 * points)
  return Array.from({ length: points }, (_, index) => ({
    xMm: pairs[2 * index]!,
    temperatureC: pairs[2 * index + 1]!,
  }))
}

export function readResult(module: SectionModule): SectionResult {
  const output = blockOf(module, 'section_output', MEAN_SCREED_SLOT + 1)
  // Both profiles have this many points, one count serving the two blocks.
  const points = output[PROFILE_POINTS_SLOT]!
  // The position of a name in OUTPUT_FIELDS is its slot, so the order of that list is part of the
  // contract with the module.
  const figures = Object.fromEntries(OUTPUT_FIELDS.map((field, slot) => [field, output[slot]]))
  return {
    ...(figures as Record<(typeof OUTPUT_FIELDS)[number], number>),
    returnHeatWm: output[RETURN_HEAT_SLOT]!,
    meanScreedC: output[MEAN_SCREED_SLOT]!,
    profile: readProfile(module, 'section_profile', points),
    screedProfile: readProfile(module, 'section_screed_profile', points),
  }
}
