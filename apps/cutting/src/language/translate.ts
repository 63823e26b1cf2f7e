import { catalogueOf, MESSAGE_KEYS, type MessageKey } from './catalogues.ts'
import { currentLanguage } from './current-language.ts'
import { pluralRuleOf } from './number-formats.ts'

const PLACEHOLDER = /\{(\d+)(?:\|([^}]+))?\}/g

const MESSAGE_PATTERNS = MESSAGE_KEYS.filter(key => key.includes('{')).map(key => {
  const literals = key.split(/\{\d+\}/).map(piece => piece.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'))
  return { key, pattern: new RegExp(`^${literals.join('(.*?)')}$`, 's') }
})

function fill(text: string, values: readonly (string | number)[]): string {
  return text.replace(PLACEHOLDER, (placeholder, index, forms?: string) => {
    const value = values[Number(index)]
    if (value === undefined) return placeholder
    return forms ? formAfter(Number(value), forms.split('|')) : String(value)
  })
}

/** Of the forms of a word the one that its count asks for: that of one, that of a few, or the last. */
function formAfter(count: number, forms: string[]): string {
  return forms.slice(0, -1)[['one', 'few'].indexOf(pluralRuleOf(count))] ?? forms.at(-1)!
}

/** The text in the current language with its values filled in. It also serves as the tag of a template. */
export function translate(text: MessageKey | TemplateStringsArray, ...values: (string | number)[]): string {
  const key =
    typeof text === 'string' ? text : text.reduce((joined, piece, index) => `${joined}{${index - 1}}${piece}`)
  return fill(catalogueOf(currentLanguage())?.get(key) ?? key, values)
}

/** Translates a message that arrives as a finished Russian sentence. An unknown one stays as it is. */
export function translateMessage(message: string): string {
  const catalogue = catalogueOf(currentLanguage())
  if (!catalogue) return message
  const exact = catalogue.get(message)
  if (exact) return exact
  if (message.includes('\n')) return message.split('\n').map(translateMessage).join('\n')
  for (const { key, pattern } of MESSAGE_PATTERNS) {
    const entry = catalogue.get(key)
    const match = pattern.exec(message)
    if (!entry || !match) continue
    const values = match.slice(1)
    // What follows a colon is the reason, a message of its own.
    return fill(entry, key.endsWith(': {0}') ? values.map(translateMessage) : values)
  }
  return message
}
