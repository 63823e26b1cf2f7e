/*
 * Joins the translations into one table keyed by language and passes on their type.
 * Record<Language, HomeCopy> makes the type check demand an entry for every Language. The stage
 * badges are keyed by discipline id and don't depend on the language.
 */
import type { Language } from '@marlox/product-shell/language'
import { de } from './de.ts'
import { en } from './en.ts'
import { es } from './es.ts'
import { fr } from './fr.ts'
import type { HomeCopy } from './home-copy.ts'
import { ru } from './ru.ts'

export type { HomeCopy } from './home-copy.ts'

export const homeCopy: Readonly<Record<Language, HomeCopy>> = { ru, en, de, es, fr }

/** How far the development of each discipline is. */
export const stageBadges: Readonly<Record<string, 'Beta' | 'Alpha' | 'Pre-alpha'>> = {
  visualization: 'Beta',
  foundation: 'Alpha',
  heat: 'Pre-alpha',
  water: 'Pre-alpha',
  drain: 'Pre-alpha',
  walls: 'Pre-alpha',
  slab: 'Pre-alpha',
  roof: 'Pre-alpha',
  electro: 'Pre-alpha',
  vent: 'Pre-alpha',
}
