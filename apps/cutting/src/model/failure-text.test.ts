/*
 * Checks which sentence `failureText` gives the user for a wrapped database failure, a plain error
 * and a thrown value that is no error.
 */
import { Dexie } from 'dexie'
import { expect, test } from 'vitest'
import { failureText } from './failure-text.ts'

/**
 * The telling name is on the inner exception, so the disk-full case needs `failureText` to look
 * inside the wrapper.
 */
const aborted = (name: string) =>
  new Dexie.AbortError('The transaction was aborted.', new DOMException('', name))

test.each([
  [aborted('QuotaExceededError'), 'На диске не хватает места. Освободите его и откройте калькулятор снова.'],
  [aborted('AbortError'), 'Не удалось выполнить действие.'],
  [new Error('Сохранённый расчёт не найден.'), 'Сохранённый расчёт не найден.'],
  ['no error', 'Не удалось выполнить действие.'],
])('of the failure %s the user reads: %s', (failure, text) => {
  expect(failureText(failure)).toBe(text)
})
