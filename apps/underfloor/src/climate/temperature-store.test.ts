/*
 * Checks the temperature store together with `groundTemperature`, using a fake source whose value,
 * announcements and unsubscribing the tests control. The table covers sources that give no usable
 * temperature, each with the text that must block a floor on ground. The last test follows one
 * store through two sources and a disconnection.
 */
import { expect, test, vi } from 'vitest'
import { createTemperatureStore, groundTemperature } from './temperature-store.ts'

const NO_SOURCE = 'Нет исходной температуры для грунта. Модуль внешней температуры пока недоступен'

function sourceOf(value: unknown) {
  const source = {
    value,
    // Does nothing until `subscribe` puts the store's listener here.
    announce: () => {},
    unsubscribe: vi.fn(),
    // Reads `value` at the time of the call, so a test can replace it and then announce the
    // change.
    getSnapshot: () => source.value,
    subscribe(listener: () => void) {
      source.announce = listener
      return source.unsubscribe
    },
  }
  return source
}

/**
 * Stands in for either source method, to show that an exception ends up as a message and does not
 * leave `connect`.
 */
const fail = () => {
  throw new Error('The host is broken')
}

test.each([
  [sourceOf({ status: 'ready', outdoorC: '-20' }), 'Внешний модуль не передал конечную температуру'],
  [sourceOf({ status: 'loading', message: 'Ждём метеостанцию' }), 'Ждём метеостанцию'],
  [sourceOf({ status: 'loading' }), 'Загружается внешняя расчётная температура'],
  [sourceOf({ status: 'error', message: { code: 5 } }), 'Ошибка модуля внешней температуры'],
  [sourceOf({ status: 'pending' }), NO_SOURCE],
  [sourceOf(null), NO_SOURCE],
  [{ ...sourceOf(null), getSnapshot: fail }, 'Не удалось получить внешнюю температуру'],
  [{ ...sourceOf(null), subscribe: fail }, 'Не удалось подключить модуль внешней температуры'],
])('source %# blocks a floor on ground, and none over air', (source, issue) => {
  const store = createTemperatureStore()
  store.connect(source)
  expect(groundTemperature('ground', store.getSnapshot())).toEqual({ issue })
  expect(groundTemperature('air', store.getSnapshot())).toEqual({})
})

test('the store follows the newest source only', () => {
  const store = createTemperatureStore()
  const initial = store.getSnapshot()
  const listener = vi.fn()
  store.subscribe(listener)
  const first = sourceOf({ status: 'ready', outdoorC: -10 })
  // A label that is not text and a message on a ready snapshot must both be dropped.
  const second = sourceOf({ status: 'ready', outdoorC: -20, sourceLabel: 5, message: 'лишнее' })
  store.connect(first)
  store.connect(second)
  // The first source still holds its old listener, but a call from it must neither change the
  // snapshot nor notify anyone.
  first.announce()
  expect(first.unsubscribe).toHaveBeenCalledOnce()
  expect(store.getSnapshot()).toEqual({ status: 'ready', outdoorC: -20 })

  second.value = { status: 'ready', outdoorC: -21 }
  second.announce()
  expect(groundTemperature('ground', store.getSnapshot())).toEqual({ outdoorC: -21 })

  store.connect()
  // Disconnecting gives back the very same initial object, not just an equal one.
  expect(store.getSnapshot()).toBe(initial)
  // Two connections, one announcement by the second source and the disconnection make four; the
  // late call by the first source adds none.
  expect(listener).toHaveBeenCalledTimes(4)
})
