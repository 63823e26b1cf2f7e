import type { EnvelopeInput } from '@marlox/thermal-core'
import { LEGACY_INPUT_KEYS, readLegacyLink } from './legacy-link.ts'
import { damagedLinkError, unsupportedLinkError } from './link-errors.ts'
import { LINK_QUERY_LIMIT } from './link-limits.ts'
import { openShareCode } from './open-share-code.ts'

const WHOLE_KEYS = new Set(['c', 'calc', 'layers', 'climate', ...LEGACY_INPUT_KEYS.map(([key]) => key)])

/** Whether a parameter of the page's address belongs to a link to a calculation. */
export function isLinkKey(key: string): boolean {
  return WHOLE_KEYS.has(key) || key.startsWith('climate.') || /^l\d+\./.test(key)
}

/** The construction that the query of an address carries, or nothing when it carries none. */
export async function readLinkInput(query: string): Promise<EnvelopeInput | undefined> {
  if (query.length > LINK_QUERY_LIMIT) throw new Error('Расчёт слишком большой для загрузки.')
  const parameters = new URLSearchParams(query)
  const linkKeys = [...parameters.keys()].filter(isLinkKey)
  const code = parameters.get('c')
  if (code !== null) {
    if (linkKeys.length > 1) throw damagedLinkError()
    return openShareCode(code)
  }
  const version = parameters.get('calc')
  if (version === null) return undefined
  if (version !== '2') throw unsupportedLinkError()
  return readLegacyLink(parameters, linkKeys)
}
