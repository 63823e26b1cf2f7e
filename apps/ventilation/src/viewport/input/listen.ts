import type { CommandBus } from '../../shell/command-bus.ts'
import { keyOwner } from '../../shell/keys/key-owner.ts'
import { beginsValue } from '../../shell/measurement/measurement-text.ts'
import type { Placing } from './commands.ts'
import { listenCtrlTap } from './ctrl-tap.ts'
import type { PointerButton, Router } from './router.ts'

const BUTTONS: PointerButton[] = ['left', 'middle', 'right']
const DOUBLE_CLICK_MS = 500
const DOUBLE_CLICK_PX = 4

function heldButton({ buttons }: PointerEvent): PointerButton | undefined {
  if (buttons & 2) return 'right'
  if (buttons & 4) return 'middle'
  return buttons & 1 ? 'left' : undefined
}

/** Feeds the router with the pointer over the element and with the keys of the window, until the signal. */
export function listen(
  element: HTMLElement,
  { router, commands, placing }: { router: Router; commands: CommandBus; placing: Placing },
  signal: AbortSignal,
): void {
  const { viewport } = router
  const pointerOf = (event: PointerEvent) => ({
    ...placing.toViewport(event),
    shift: event.shiftKey,
    alt: event.altKey,
  })
  const onPointer = (
    type: `pointer${'enter' | 'move' | 'down' | 'up' | 'leave' | 'cancel'}`,
    handle: (event: PointerEvent) => void,
  ) => element.addEventListener(type, event => event.isPrimary && handle(event), { signal })

  // A menu item or a dialog's button that is clicked twice is gone at the second click, which then falls on the model.
  let clickedBeside: PointerEvent | undefined
  addEventListener(
    'pointerup',
    event => {
      clickedBeside = element.contains(event.target as Node) ? undefined : event
    },
    { capture: true, signal },
  )
  const endsDoubleClick = ({ timeStamp, clientX, clientY }: PointerEvent) =>
    clickedBeside !== undefined &&
    timeStamp - clickedBeside.timeStamp < DOUBLE_CLICK_MS &&
    Math.hypot(clientX - clickedBeside.clientX, clientY - clickedBeside.clientY) < DOUBLE_CLICK_PX

  const follow = (event: PointerEvent) => router.move(pointerOf(event), heldButton(event))
  let lastMove: PointerEvent | undefined
  // A browser that falls behind merges the moves of the hand, and those after a key then come before it.
  const stepBackTo = (key: KeyboardEvent) => {
    const merged = lastMove?.getCoalescedEvents() ?? []
    const move = merged.findLast(({ timeStamp }) => timeStamp <= key.timeStamp)
    if (!move || move === merged.at(-1)) return
    const latest = lastMove!
    follow(move)
    // Once the key has done its work.
    setTimeout(() => latest === lastMove && follow(latest))
  }
  onPointer('pointerenter', follow)
  onPointer('pointermove', event => {
    lastMove = event
    follow(event)
  })
  // The orbit controls capture the pointer at every press, so a drag may leave the viewport and still end here.
  onPointer('pointerdown', event => {
    lastMove = undefined
    const button = BUTTONS[event.button]
    if (button && !endsDoubleClick(event)) router.press(pointerOf(event), button)
  })
  onPointer(
    'pointerup',
    event => event.button in BUTTONS && router.release(pointerOf(event), BUTTONS[event.button]!),
  )
  onPointer('pointerleave', () => router.leave())
  onPointer('pointercancel', () => router.cancel())
  // After Ctrl+A the browser would drag the page's text in place of what the tool does.
  element.addEventListener('dragstart', event => event.preventDefault(), { signal })
  // The middle button would start the browser's own scrolling.
  element.addEventListener('mousedown', event => event.button === 1 && event.preventDefault(), { signal })
  element.addEventListener(
    'contextmenu',
    event => {
      event.preventDefault()
      router.act(() => router.menu.request())
    },
    { capture: true, signal },
  )

  addEventListener(
    'keydown',
    event => {
      if (keyOwner(event) === 'other') return
      stepBackTo(event)
      router.beforeKey(beginsValue(event.key))
    },
    {
      capture: true,
      signal,
    },
  )
  for (const type of ['keydown', 'keyup'] as const) {
    addEventListener(type, event => router.setModifiers(event.shiftKey, event.altKey), {
      capture: true,
      signal,
    })
    addEventListener(
      type,
      event => {
        const owner = keyOwner(event)
        const down = type === 'keydown'
        if (down && owner === 'other') return
        const { code, repeat } = event
        if (router.key({ code, down, repeat, inMeasurementField: owner === 'measurement' }))
          event.preventDefault()
      },
      { signal },
    )
  }
  addEventListener('blur', () => router.blur(), { signal })

  let pressedInStudio = false
  addEventListener(
    'pointerdown',
    ({ target }) => {
      pressedInStudio = (element.closest('.studio') ?? element).contains(target as Node)
    },
    { capture: true, signal },
  )
  const stopTaps = listenCtrlTap(
    window,
    event =>
      pressedInStudio &&
      viewport.gesture !== undefined &&
      !viewport.navigation &&
      keyOwner(event) !== 'other',
    () => commands.execute('startMoveCopy'),
  )
  signal.addEventListener('abort', stopTaps)
}
