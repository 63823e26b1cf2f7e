import { expect, test } from 'vitest'
import { climateQualityNote } from './climate-texts.ts'

test.each([
  [['mountain', 'x', 'toString'], 'Горная местность: местные условия могут отличаться. x. toString'],
  [undefined, ''],
])('the quality flags %j are told as "%s"', (qualityFlags, note) => {
  expect(climateQualityNote({ qualityFlags })).toBe(note)
})
