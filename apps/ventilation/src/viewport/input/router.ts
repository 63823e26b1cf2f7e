import type { EditorState, EditorTool } from '@marlox/ventilation-core'
import { shallow } from 'zustand/shallow'
import { createStore } from 'zustand/vanilla'
import { CLICK_SLACK_PX, pixelsBetween } from '../../scene/screen/screen-geometry.ts'
import { NO_OVERLAYS, overlaysOf } from '../overlays/overlay-state.ts'
import type { Pointer } from '../pointing/sight.ts'
import { sceneFollower } from '../scene-follower.ts'
import { moveTool } from '../tools/move/move-tool.ts'
import { networkTool } from '../tools/network.ts'
import { grabOpening } from '../tools/openings/move-openings.ts'
import { OpeningTool } from '../tools/openings/opening-tool.ts'
import { SectionPlanesTool } from '../tools/section-planes/section-planes-tool.ts'
import { selectTool } from '../tools/select.ts'
import { tapeTool } from '../tools/tape.ts'
import type { Tool, ToolKey, ToolPicture } from '../tools/tool.ts'
import { wallTool } from '../tools/wall/wall-tool.ts'
import type { Viewport } from '../viewport.ts'
import { ContextMenu } from './context-menu.ts'

export type PointerButton = 'left' | 'middle' | 'right'

/** Hands the pointer, keys and commands to the tool in use, and makes each picture. It alone knows all the tools. */
export class Router {
  readonly viewport: Viewport
  readonly overlays = createStore(() => NO_OVERLAYS)
  readonly menu: ContextMenu
  readonly sectionPlanes: SectionPlanesTool
  readonly #tools: Record<EditorTool, Tool>
  readonly #followStore: () => void
  #seen: EditorState
  #picture: ToolPicture = {}
  /** Something has happened since the last picture. */
  #stale = true

  constructor(viewport: Viewport) {
    const network = networkTool(viewport)
    const opening = new OpeningTool(viewport)
    this.viewport = viewport
    this.menu = new ContextMenu(viewport)
    this.sectionPlanes = new SectionPlanesTool(viewport)
    this.#tools = {
      select: selectTool(viewport),
      move: moveTool(viewport, (hit, pointer) => grabOpening(viewport, hit, pointer)),
      line: network,
      point: network,
      source: network,
      component: network,
      measure: tapeTool(viewport),
      wall: wallTool(viewport),
      window: opening,
      opening,
    }
    this.#followStore = sceneFollower(viewport)
    this.#seen = viewport.state
  }

  /** Lets something happen to the tool in use, with tools and stage up to date before it and told of it after. */
  act<Outcome>(action: (tool: Tool) => Outcome): Outcome {
    this.#settle()
    this.#followStore()
    const outcome = action(this.#toolInUse())
    this.#stale = true
    this.#settle()
    return outcome
  }

  /** Once for each display frame. */
  tick(): void {
    const { viewport } = this
    const { stage } = viewport
    this.#catchUp()
    this.#settle()
    if (viewport.hint && performance.now() >= viewport.hint.untilMs)
      this.act(() => (viewport.hint = undefined))

    this.#followStore()
    const viewMoved = stage.rig.advance()
    if (viewMoved) stage.invalidate()
    if (this.#stale) {
      this.#picture = this.#toolInUse().picture?.() ?? {}
      stage.showPreview(this.#picture.preview)
    }
    if (!this.#stale && !viewMoved) return
    this.#stale = false
    stage.showIndicators(this.sectionPlanes.indicators())
    const overlays = overlaysOf(viewport, this.#picture)
    if (!shallow(overlays, this.overlays.getState())) this.overlays.setState(overlays, true)
  }

  /** `held` is the button that is down meanwhile. */
  move(pointer: Pointer, held?: PointerButton): void {
    const { viewport } = this
    this.#pointAct(pointer, tool => {
      if (!held) viewport.navigation = undefined
      if (held === 'right') this.menu.drag(pointer)
      if (held === 'left') tool.drag?.(pointer)
      // A move goes on whether or not the grabbing button has come up yet.
      const moving = viewport.gesture !== undefined && held === 'left'
      if (viewport.gesture) viewport.hoveredId = undefined
      const { heldAt } = viewport
      if (heldAt && !pointer.shift && pixelsBetween(heldAt, pointer) <= CLICK_SLACK_PX) return
      viewport.heldAt = undefined
      if (!held || moving) viewport.framePending = true
    })
  }

  press(pointer: Pointer, button: PointerButton): void {
    const { viewport } = this
    this.#pointAct(pointer, tool => {
      viewport.framePending = false
      if (button === 'left') return tool.press?.(pointer)
      viewport.navigation = button === 'middle' ? 'orbit' : 'pan'
      if (button === 'right') this.menu.press(pointer)
    })
  }

  release(pointer: Pointer, button: PointerButton): void {
    const { viewport } = this
    this.#pointAct(pointer, tool => {
      viewport.navigation = undefined
      if (button === 'left') return tool.release?.(pointer)
      // Something else lies under the pointer now.
      viewport.framePending = true
      if (button === 'right') this.menu.release()
    })
  }

  leave(): void {
    const { viewport } = this
    this.act(tool => {
      viewport.pointerInside = false
      viewport.framePending = false
      viewport.navigation = undefined
      viewport.snapMarker = undefined
      viewport.hoveredId = undefined
      tool.leave?.()
    })
  }

  /** The system has taken the pointer away. */
  cancel(): void {
    this.act(() => this.viewport.cancelGesture())
    this.leave()
  }

  /** The window has lost the focus. */
  blur(): void {
    this.setModifiers(false, false)
    this.act(tool => {
      tool.blur?.()
      this.viewport.navigation = undefined
      this.viewport.cancelGesture()
    })
  }

  setModifiers(shift: boolean, alt: boolean): void {
    const { pointer } = this.viewport
    if (!pointer || (pointer.shift === shift && pointer.alt === alt)) return
    this.act(() => (this.viewport.pointer = { ...pointer, shift, alt }))
  }

  /**
   * A key is on its way to the shell. It must find the tool where the pointer is, not where the last picture showed
   * it: the first digit of a length would be lost, or taken for another value.
   */
  beforeKey(beginsValue: boolean): void {
    this.#catchUp()
    if (beginsValue) this.act(tool => tool.beforeValue?.())
  }

  /** True when the tool has used the key. */
  key(key: ToolKey): boolean {
    return this.act(tool => tool.key?.(key) ?? false)
  }

  #catchUp(): void {
    const { pointer, framePending } = this.viewport
    this.viewport.framePending = false
    if (framePending && pointer) this.act(tool => tool.frame?.(pointer))
  }

  #pointAct(pointer: Pointer, action: (tool: Tool) => void): void {
    this.viewport.pointer = pointer
    this.viewport.pointerInside = true
    this.act(action)
  }

  /** A move under way goes before the section planes' mode, and that before the chosen tool. */
  #toolInUse(): Tool {
    const { gesture, state } = this.viewport
    return gesture ?? (state.sectionPlaneSettings ? this.sectionPlanes : this.#tools[state.tool])
  }

  /** Tells the tools what has changed in the store since they last heard. */
  #settle(): void {
    const { viewport } = this
    if (viewport.isGestureOutdated()) viewport.cancelGesture()
    const { state } = viewport
    const previous = this.#seen
    if (state === previous) return
    this.#seen = state
    this.#stale = true
    if (state.project !== previous.project || state.wallSketchEditing !== previous.wallSketchEditing)
      viewport.hint = undefined
    for (const tool of new Set([...Object.values(this.#tools), this.sectionPlanes]))
      tool.changed?.(state, previous)
  }
}
