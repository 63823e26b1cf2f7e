import { type EnvelopeLayer, isGapLayer } from '@marlox/thermal-core'
import { catalogueRecordFor } from '../model/catalogue-reference.ts'
import type { CatalogueGroup } from './entry.ts'
import { libraryGroup, normalizeCatalogueText } from './material-group.ts'

export type HatchPattern =
  | 'none'
  | 'membrane'
  | 'wood'
  | 'generic'
  | 'glass'
  | 'foam'
  | 'granular'
  | 'concrete'
  | 'masonry'
  | 'fibrous'
  | 'wood-board'
  | 'board'
  | 'plaster'
  | 'metal'

const HATCH_BY_GROUP: Readonly<Record<CatalogueGroup, HatchPattern>> = {
  Бетон: 'concrete',
  Блоки: 'concrete',
  Кирпич: 'masonry',
  Древесина: 'wood',
  'Каркасные стены': 'generic',
  Кровли: 'generic',
  'Сэндвич-панели и SIP': 'generic',
  'Каменная вата': 'fibrous',
  Стекловата: 'fibrous',
  'Пенопласт (EPS)': 'foam',
  'Экструзия (XPS)': 'foam',
  PIR: 'foam',
  'Насыпные утеплители': 'granular',
  'Прочие утеплители': 'fibrous',
  'Мембраны и изоляция': 'membrane',
  'Воздушные прослойки': 'none',
  'OSB / Фанера / ДСП / ДВП': 'wood-board',
  'ГКЛ / ГВЛ': 'board',
  'Шифер / ЦСП': 'board',
  'Металлы и стекло': 'metal',
  'Растворы и штукатурки': 'plaster',
  'Отделочные материалы': 'generic',
}

/** The hatch that drawings give to a layer's kind of material. */
export function hatchPatternOf(layer: EnvelopeLayer): HatchPattern {
  if (isGapLayer(layer)) return 'none'
  if (layer.kind === 'membrane') return 'membrane'
  if (layer.kind === 'log') return 'wood'
  const material = catalogueRecordFor(layer.material) ?? layer.material
  if (!material) return 'generic'
  const group = libraryGroup(material)
  const name = normalizeCatalogueText(material.name)
  if (group === 'Металлы и стекло' && /стекл|полиметилметакрилат/.test(name)) return 'glass'
  if (group === 'Прочие утеплители') {
    if (/пен|поропласт/.test(name)) return 'foam'
    if (/перлит|вермикулит|керамзит|гравий|щебень/.test(name)) return 'granular'
  }
  const isNaturalStone = /гранит|гнейс|мрамор|известняк|туф|природн.*кам/
  if (
    group === 'Отделочные материалы' &&
    isNaturalStone.test(normalizeCatalogueText(`${material.name} ${material.category}`))
  )
    return 'concrete'
  return HATCH_BY_GROUP[group]
}
