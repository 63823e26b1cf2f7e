/*
 * Pins down how text in the measurement field turns into values and back. The tables cover
 * parsing, filtering, text that must be refused, and formatting. The rule behind them is that a
 * slip is refused and shown as misspelt instead of being read as some other number.
 */
import type { Measurement } from '@marlox/ventilation-core'
import { expect, test } from 'vitest'
import {
  filterMeasurementText,
  formatMeasurementText,
  isMisspelt,
  parseMeasurementText,
} from './measurement-text.ts'

type Kind = Measurement['inputKind']

// The kind decides what a text means. '2500.45' is a length of 2500 and an angle of 45, not a
// fraction; zero passes for a position but not for a size or thickness; 400 nines overflow to
// Infinity and are refused.
test.each<[Kind, string, object | undefined]>([
  ['wall-vector', '2500', { valueMm: 2500 }],
  ['wall-vector', '2500.45', { valueMm: 2500, angleDeg: 45 }],
  ['wall-vector', '2500; 37,5', { valueMm: 2500, angleDeg: 37.5 }],
  ['wall-vector', '2500:0', { valueMm: 2500, angleDeg: 0 }],
  ['wall-vector', '60;90', { valueMm: 60, angleDeg: 90 }],
  ['wall-vector', '2500,37,5', { valueMm: 2500, angleDeg: 37.5 }],
  ['wall-vector', '0;90', undefined],
  ['wall-vector', '2500;', undefined],
  ['window-size', '1200; 900', { valueMm: 1200, secondaryValueMm: 900 }],
  ['window-size', '1200;', undefined],
  ['opening-size', '900;0', undefined],
  ['window-position', '0;', { valueMm: 0 }],
  ['window-position', ';900', { secondaryValueMm: 900 }],
  ['window-position', ';', undefined],
  ['window-position', '1;2;3', undefined],
  ['window-position', '-5;900', undefined],
  ['opening-position', '0', { valueMm: 0 }],
  ['wall-anchor-end', '0', { valueMm: 0 }],
  ['wall-clearance', '', undefined],
  ['wall-thickness', '0', undefined],
  [undefined, '0', undefined],
  [undefined, ' 750 ', { valueMm: 750 }],
  [undefined, '9'.repeat(400), undefined],
])('%s reads "%s"', (kind, text, values) => {
  // toEqual ignores undefined properties, so '0;' matches { valueMm: 0 } although the parser also
  // returns an undefined secondaryValueMm.
  expect(parseMeasurementText(text, kind)).toEqual(values)
})

// For a pair, everything from the first semicolon to the last collapses into one: '12;34;56' loses
// its middle and '1200;900;' is ready for a new second value.
test.each<[Kind, string, string]>([
  ['wall-vector', '2 500 мм; 90°', '2500;90'],
  ['window-size', '12;34;56', '12;56'],
  ['window-size', '1200;900;', '1200;'],
  ['wall-thickness', '1 500 мм', '1500'],
])('%s keeps of "%s" only "%s"', (kind, text, kept) => {
  expect(filterMeasurementText(text, kind)).toBe(kept)
})

// Without the rule against metres, '1,5' would read as 1 mm at 5° and '25,00,45' as 25 mm at
// 0.45°.
test.each<[Kind, string]>([
  ['wall-thickness', '1500;90'],
  ['wall-vector', '2500×90'],
  ['wall-vector', '1,5'],
  ['wall-vector', '25,00,45'],
  ['window-size', '1200x900'],
  ['window-size', '1200,5;900'],
  [undefined, '1,5'],
  [undefined, '-500'],
])('%s reads no other number out of "%s"', (kind, typed) => {
  // Filtered first, as the field does with typed text, so the bad character has to survive the
  // filter to be reported.
  const text = filterMeasurementText(typed, kind)
  expect([parseMeasurementText(text, kind), isMisspelt(text, kind)]).toEqual([undefined, true])
})

test.each<[Partial<Measurement>, string]>([
  [{}, ''],
  [{ inputKind: 'window-size', valueMm: 1200, secondaryValueMm: 1500 }, '1200; 1500'],
  [{ inputKind: 'wall-vector', valueMm: 2500, angleDeg: 37.5 }, '2500; 37.5'],
  [{ valueMm: 2500, angleDeg: 90, secondaryValueMm: 1 }, '2500'],
])('%o is written as "%s"', (fields, text) => {
  // The row's fields come last and override the defaults; without valueMm the text is empty.
  expect(formatMeasurementText({ owner: 'wall', label: '', editable: true, state: 'live', ...fields })).toBe(
    text,
  )
})
