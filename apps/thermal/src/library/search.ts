import {
  brickMasonryTemplates,
  type CatalogueScope,
  catalogueScope,
  hasAllWords,
  masonryTemplates,
} from '@marlox/thermal-core'
import { catalogueEntries } from './catalogue.ts'
import type { CatalogueEntry } from './entry.ts'
import { materialEntries } from './material-entry.ts'
import { normalizeCatalogueText } from './material-group.ts'

const UNIT_MATERIAL_IDS = new Set(
  [...masonryTemplates, ...brickMasonryTemplates].map(template => template.materialId),
)
const OFFERED_IDS = new Set(catalogueEntries.map(entry => entry.id))

/** Blocks and bricks stand in the catalogue only as masonry; whoever builds masonry needs them alone. */
const STRUCTURAL_ENTRIES: readonly CatalogueEntry[] = [
  ...catalogueEntries,
  ...materialEntries.filter(entry => UNIT_MATERIAL_IDS.has(entry.material!.id) && !OFFERED_IDS.has(entry.id)),
]

const foldedTexts = new WeakMap<CatalogueEntry, { name: string; whole: string }>()

function foldedText(entry: CatalogueEntry): { name: string; whole: string } {
  let text = foldedTexts.get(entry)
  if (!text) {
    text = {
      name: normalizeCatalogueText(entry.name),
      whole: normalizeCatalogueText([entry.name, entry.group, ...entry.aliases].join(' ')),
    }
    foldedTexts.set(entry, text)
  }
  return text
}

/** 0: the name begins with the query, 1: a word of it does, 2: the query stands somewhere; nothing: nowhere. */
function rankOf(entry: CatalogueEntry, query: string): 0 | 1 | 2 | undefined {
  const { name, whole } = foldedText(entry)
  if (name.startsWith(query)) return 0
  if (name.split(' ').some(word => word.startsWith(query))) return 1
  return whole.includes(query) ? 2 : undefined
}

/** Those of the entries that fit, best first. Where the query stands nowhere as it is, its words count one by one. */
export function findEntries(entries: readonly CatalogueEntry[], query: string): readonly CatalogueEntry[] {
  const folded = normalizeCatalogueText(query)
  if (!folded) return entries
  const ranks: CatalogueEntry[][] = [[], [], []]
  for (const entry of entries) {
    const rank = rankOf(entry, folded)
    if (rank !== undefined) ranks[rank]!.push(entry)
  }
  const found = ranks.flat()
  return found.length > 0 ? found : entries.filter(entry => hasAllWords(foldedText(entry).whole, folded))
}

/**
 * Entries that fit and may be chosen, best first. A query searches all groups; without one the group is listed. The entry
 * in use heads the list even when the picker does not offer it.
 */
export function searchCatalogue(
  query: string,
  group?: CatalogueEntry['group'],
  current?: CatalogueEntry,
  scope: CatalogueScope = 'all',
): readonly CatalogueEntry[] {
  const base = scope === 'structural' ? STRUCTURAL_ENTRIES : catalogueEntries
  const listed = current && !base.some(entry => entry.id === current.id) ? [current, ...base] : base
  const entries = listed.filter(entry => entry === current || catalogueScope(entry, scope))
  const found = findEntries(entries, query)
  return found === entries ? entries.filter(entry => group === undefined || entry.group === group) : found
}
