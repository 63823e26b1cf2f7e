import { pipeLoopOf, type SectionInput, type SelectionRequest } from '@marlox/underfloor-core'
import { sectionOf, temperatureDrop, type UnderfloorSettings } from '../state/underfloor-settings.ts'

/** Answers of another method never match a key of this one. */
const SECTION_METHOD_VERSION = 'iso11855-ground-zone1-20261010'

export function buildSectionInput(settings: UnderfloorSettings, outdoorC: number | undefined): SectionInput {
  const section = sectionOf(settings)
  return { ...pipeLoopOf(settings), ...section, ...(section.lowerBoundary === 'ground' && { outdoorC }) }
}

/**
 * Equal for inputs that have the same answer. What a selection may choose is left out, so taking its choice into the
 * settings starts no new calculation.
 */
export function sectionCacheKey(input: SectionInput, selection?: SelectionRequest): string {
  if (!selection) return `${SECTION_METHOD_VERSION}:${JSON.stringify(input)}`
  const { pipe, spacing, supply, delta } = selection.auto
  const given = {
    ...input,
    ...(pipe && { pipeDiameterMm: undefined, pipeWallMm: undefined }),
    ...(spacing && { spacingMm: undefined }),
    ...(supply && { supplyC: undefined }),
    ...((supply || delta) && { returnC: undefined }),
    ...(!delta && { deltaC: temperatureDrop(input) }),
    selection,
  }
  return `${SECTION_METHOD_VERSION}:${JSON.stringify(given)}`
}
