import { CONSTRUCTION_KINDS, type EnvelopeInput } from '@marlox/thermal-core'
import { constructionOf } from '../editor/construction-kinds.ts'

/**
 * Whether two calculations differ at most in the kind of construction that they show, and in the mark that a material's
 * value was typed.
 */
export function hasValuesOf(input: EnvelopeInput, other: EnvelopeInput): boolean {
  return input === other || valuesOf(input) === valuesOf(other)
}

function valuesOf(input: EnvelopeInput): string {
  const shown = { kind: undefined, name: undefined, areaM2: undefined, layers: undefined }
  const constructions = CONSTRUCTION_KINDS.map(kind => constructionOf(input, kind))
  return JSON.stringify({ ...input, ...shown, constructions }, (name, value) => {
    if (name === 'custom' || (Array.isArray(value) && value.length === 0)) return undefined
    if (typeof value !== 'object' || value === null || Array.isArray(value)) return value
    // A climate has its fields in another order when it comes from a search than when it comes from a link.
    return Object.fromEntries(Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1)))
  })
}
