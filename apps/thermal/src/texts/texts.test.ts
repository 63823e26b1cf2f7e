import { climateQualityNote } from '@marlox/climate-selector'
import type { EnvelopeClimate } from '@marlox/thermal-core'
import { parseNumberField } from '@marlox/ui'
import { expect, test } from 'vitest'
import { catalogueEntries } from '../library/catalogue.ts'
import { entryFamily, entryQualityLabel, propertySourceText } from './catalogue.ts'
import { layerCountWord, layerKindLabel } from './layer-kinds.ts'
import { historyMonthLabel } from './months.ts'
import { truncateText } from './numbers.ts'

const entry = (id: string) => catalogueEntries.find(found => found.id === id)!

test.each([
  [parseNumberField('  '), Number.NaN],
  [parseNumberField('12,5'), 12.5],
  [parseNumberField('1,2,3'), Number.NaN],
  [[0, 1, 2, 4, 5, 21].map(layerCountWord).join(), 'СЛОЁВ,СЛОЙ,СЛОЯ,СЛОЯ,СЛОЁВ,СЛОЁВ'],
  [
    [0, 1, 13, 60].map(historyMonthLabel).join(),
    'Начало расчёта,январь · 1-й год,январь · 2-й год,декабрь · 5-й год',
  ],
  [truncateText('а'.repeat(30)), 'а'.repeat(30)],
  [truncateText('а'.repeat(31)), `${'а'.repeat(29)}…`],
  [
    climateQualityNote({ qualityFlags: ['mountain', 'x', 'toString'] } as unknown as EnvelopeClimate),
    'Горная местность: местные условия могут отличаться. x. toString',
  ],
  [climateQualityNote({} as EnvelopeClimate), ''],
  [layerKindLabel('heterogeneous'), 'Слой'],
  [entryQualityLabel(entry('special:ventilated-gap')).label, 'Наружная граница'],
  [entryQualityLabel(entry('membrane:reference-glassine')).label, 'Влажность учтена'],
  [entryFamily(entry('membrane:reference-glassine')) === undefined, false],
  [propertySourceText(entry('special:air-gap'), 'densityKgM3'), 'Источник для этого свойства не указан'],
])('text %#', (given, expected) => {
  expect(given).toEqual(expected)
})
