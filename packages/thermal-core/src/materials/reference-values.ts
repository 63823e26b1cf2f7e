import { TABLE_M1_SOURCE } from './sp50-table-m1.ts'

/** Materials whose values table М.1 does not hold, with the row that comes nearest, where one does. */
const NEAREST_ROWS: ReadonlyMap<string, number | undefined> = new Map([
  ['eps-20', 2],
  ['xps-30', 7],
  ['aerated-d500', 192],
  ['aerated-d400', 193],
  ['mineral-wool-40', 28],
  ['mineral-wool-80', 25],
  ['concrete-heavy', 217],
  ['brick-hollow', 206],
  ['osb', undefined],
  ['gypsum-plaster', undefined],
  ['bonolit-d500', 192],
])

/** How the material stands to table М.1; nothing for one that needs no such warning. */
export function referenceValuesNote(materialId: string): string | undefined {
  if (!NEAREST_ROWS.has(materialId)) return undefined
  const row = NEAREST_ROWS.get(materialId)
  const nearest = row === undefined ? 'такого материала в ней нет' : `ближайшая в ней — строка ${row}`
  return `значения не из таблицы М.1 СП 50.13330.2024; ${nearest}`
}

export function baseMaterialSource(materialId: string): string {
  const note = referenceValuesNote(materialId)
  return note ? `Справочные ${note}` : TABLE_M1_SOURCE
}

const BONOLIT_CARD = 'Bonolit, официальная карточка D500: плотность, λ0 и μ; λA/λБ, теплоёмкость'

export const BONOLIT_SOURCE = `${BONOLIT_CARD} и теплоусвоение — справочные ${referenceValuesNote('bonolit-d500')}; Δw — по таблице 11`

const FORMER_BONOLIT_SOURCE = `${BONOLIT_CARD}, теплоусвоение и Δw — по классу газобетона D500 из СП 50.13330.2024`

/** A stored copy of such a material may still cite the table for its values. */
export function correctedSource(materialId: string, source: string): string {
  if (materialId === 'bonolit-d500') return source.replace(FORMER_BONOLIT_SOURCE, BONOLIT_SOURCE)
  return source.replace(TABLE_M1_SOURCE, baseMaterialSource(materialId))
}
