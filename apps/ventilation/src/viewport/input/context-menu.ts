import { createStore } from 'zustand/vanilla'
import type { ScreenPoint } from '../../scene/screen/projector.ts'
import { CLICK_SLACK_PX, pixelsBetween } from '../../scene/screen/screen-geometry.ts'
import type { PickHit } from '../pointing/pick.ts'
import type { Viewport } from '../viewport.ts'

interface MenuTarget {
  hit: PickHit
  at: ScreenPoint
}

interface RightPress {
  start: ScreenPoint
  target?: PickHit
  dragged: boolean
  released: boolean
  requested: boolean
}

/**
 * Tells a right click on an underlay or a wall from a pan. Some systems ask for a menu when the button goes down,
 * others after it has come up; it opens once both have happened.
 */
export class ContextMenu {
  readonly target = createStore<MenuTarget | undefined>(() => undefined)
  readonly #viewport: Viewport
  #press?: RightPress

  constructor(viewport: Viewport) {
    this.#viewport = viewport
  }

  press(at: ScreenPoint): void {
    const target = this.#viewport.pickInHouse(at, ['underlay', 'wall'])
    this.#press = { start: at, target, dragged: false, released: false, requested: false }
    this.close()
  }

  drag(at: ScreenPoint): void {
    if (this.#press) this.#press.dragged ||= pixelsBetween(this.#press.start, at) > CLICK_SLACK_PX
  }

  release(): void {
    this.#note({ released: true })
  }

  request(): void {
    this.#note({ requested: true })
  }

  close(): void {
    this.target.setState(undefined, true)
  }

  #note(event: Partial<RightPress>): void {
    if (!this.#press) return
    const { start, target, dragged, released, requested } = Object.assign(this.#press, event)
    if (!released || !requested) return
    this.#press = undefined

    const viewport = this.#viewport
    const editing = target?.objectType === 'wall' && viewport.isSketch() && viewport.state.wallSketchEditing
    if (!target || dragged || editing || viewport.gesture?.kind === 'copy') return
    viewport.state.setSelection([target.objectId])
    // The hint that led here would lie under the menu.
    viewport.hint = undefined
    this.target.setState({ hit: target, at: start }, true)
  }
}
