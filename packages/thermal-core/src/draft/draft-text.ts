/// <reference lib="es2026.json" />

import { nominativeBrickName } from '../materials/masonry.ts'
import { correctedSource } from '../materials/reference-values.ts'
import type { ClimateConditions, EnvelopeInput } from '../types.ts'
import { isEnvelopeInput, isRecord } from './is-envelope-input.ts'
import { NUMBER_FIELDS } from './number-fields.ts'

/** Characters of a draft that the page still reads. */
const DRAFT_LIMIT = 8_388_608

/** JSON has no empty number: this object stands for one. */
const EMPTY_NUMBER = { $thermalNumber: 'empty' } as const

/** Fields where a plain JSON writer left `null` for an empty number. */
const DRAFT_NUMBER_FIELDS: ReadonlySet<string> = new Set(Object.values(NUMBER_FIELDS).flat())

const MONTHLY_FIELDS: ReadonlySet<string> = new Set(['monthlyMeanTemperatureC', 'monthlyVaporPressureHpa'])

export function serializeDraft(input: EnvelopeInput): string {
  return JSON.stringify(input, (_, value) => {
    if (Number.isNaN(value)) return EMPTY_NUMBER
    // A link keeps the sign of a zero: a draft without it would not be known as that link's own.
    return Object.is(value, -0) ? JSON.rawJSON('-0') : value
  })
}

function isEmptyNumber(value: unknown): boolean {
  return (
    isRecord(value) && value.$thermalNumber === EMPTY_NUMBER.$thermalNumber && Object.keys(value).length === 1
  )
}

/**
 * A draft keeps copies of its materials, with texts that the catalogue has corrected since. Its link takes these texts
 * from the catalogue, and the two must agree to be known as one construction.
 */
function withCurrentTexts(name: string, member: unknown): unknown {
  if (name === 'name' && typeof member === 'string') return nominativeBrickName(member)
  if (!isRecord(member) || typeof member.id !== 'string' || typeof member.source !== 'string') return member
  return { ...member, source: correctedSource(member.id, member.source) }
}

/** The record in a draft's text, not yet checked. Throws on a text that is too long or no JSON. */
export function parseDraft(text: string): unknown {
  if (text.length > DRAFT_LIMIT) throw new Error('Расчёт слишком большой для загрузки.')
  return JSON.parse(text, (name, member) => {
    if ((member === null && DRAFT_NUMBER_FIELDS.has(name)) || isEmptyNumber(member)) return Number.NaN
    if (Array.isArray(member) && MONTHLY_FIELDS.has(name)) return member.map(month => month ?? Number.NaN)
    return withCurrentTexts(name, member)
  })
}

/** Earlier drafts kept a single climate beside the one in use. */
function withListedClimates({
  otherClimate,
  ...input
}: EnvelopeInput & { otherClimate?: ClimateConditions }): EnvelopeInput {
  return otherClimate ? { ...input, otherClimates: [otherClimate, ...(input.otherClimates ?? [])] } : input
}

/** The construction of a draft, or nothing when there is none that can be opened. */
export function draftConstruction(text: string | null): EnvelopeInput | undefined {
  if (!text) return undefined
  try {
    const value = parseDraft(text)
    return isEnvelopeInput(value) ? withListedClimates(value) : undefined
  } catch {
    return undefined
  }
}
