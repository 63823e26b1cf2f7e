import type { EnvelopeInput } from '@marlox/thermal-core'
import { encodeShareCode } from './encode-share-code.ts'
import { isLinkKey } from './read-link.ts'

/** The page's address with a link to the construction in place of any it had. */
export function buildShareUrl(input: EnvelopeInput, address: string): string {
  const url = new URL(address)
  // Not deleted one by one: each deletion writes the whole address anew, and an older link has thousands.
  const query = new URLSearchParams([...url.searchParams].filter(([key]) => !isLinkKey(key)))
  if (query.get('lang') === 'ru') query.delete('lang')
  query.set('c', encodeShareCode(input))
  url.search = query.toString()
  if (url.hash.startsWith('#calc=')) url.hash = ''
  return url.href
}
