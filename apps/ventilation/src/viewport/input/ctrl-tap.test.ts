import { expect, it } from 'vitest'
import { listenCtrlTap } from './ctrl-tap.ts'

// "+" is a key going down, "*" its repeat and "-" its coming up.
it.each([
  ['+ControlLeft -ControlLeft +ControlRight -ControlRight', 2],
  ['+ControlLeft *ControlLeft -ControlLeft', 1],
  ['+KeyA +ControlLeft -KeyA -ControlLeft', 1],
  ['*ControlLeft -ControlLeft', 0],
  ['+ControlLeft +KeyA -KeyA -ControlLeft', 0],
  ['+ControlLeft +ControlRight -ControlRight -ControlLeft', 0],
  ['+ControlLeft pointerdown -ControlLeft', 0],
  ['+ControlLeft blur -ControlLeft', 0],
  ['+ControlLeft -Refused -ControlLeft', 0],
])('counts in "%s" %d taps', (events, expected) => {
  const target = new EventTarget()
  let taps = 0
  listenCtrlTap(
    target,
    ({ code }) => code !== 'Refused',
    () => taps++,
  )
  for (const word of events.split(' ')) {
    const type = { '+': 'keydown', '*': 'keydown', '-': 'keyup' }[word[0]!] ?? word
    target.dispatchEvent(Object.assign(new Event(type), { code: word.slice(1), repeat: word[0] === '*' }))
  }
  expect(taps).toBe(expected)
})
