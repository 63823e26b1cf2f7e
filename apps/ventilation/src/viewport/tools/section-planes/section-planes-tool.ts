import type { EditorState, EditorTool, SectionPlaneKind } from '@marlox/ventilation-core'
import type { Object3D } from 'three'
import { isOnScreen, type ScreenPoint } from '../../../scene/screen/projector.ts'
import { pixelsBetween } from '../../../scene/screen/screen-geometry.ts'
import type { Viewport } from '../../viewport.ts'
import type { Tool } from '../tool.ts'
import {
  type Handle,
  handlesOf,
  type IndicatorRectangle,
  indicatorObjects,
  rectangleInView,
} from './indicators.ts'
import { SectionPlaneDrag } from './plane-drag.ts'

const MODE_LABEL = 'Настройка секущих плоскостей'
const HANDLE_REACH_PX = 13
const PLANE_KINDS = ['bottom', 'top'] as const

/** The mode of the move tool in which the section planes are shown, and grabbed by their corners. */
export class SectionPlanesTool implements Tool {
  readonly #viewport: Viewport
  readonly #rectangles = new Map<SectionPlaneKind, IndicatorRectangle>()
  #previousTool: EditorTool = 'select'
  #hovered?: Handle

  constructor(viewport: Viewport) {
    this.#viewport = viewport
  }

  toggle(): void {
    const viewport = this.#viewport
    const { state } = viewport
    viewport.cancelGesture()
    if (state.sectionPlaneSettings) {
      state.setSectionPlaneSettings(false)
      state.setTool(this.#previousTool)
      if (viewport.state.inferenceLabel === MODE_LABEL) viewport.say(undefined)
      return
    }
    state.ensureSectionPlanes()
    this.#previousTool = state.tool
    state.setTool('move')
    state.setSectionPlaneSettings(true)
    viewport.say(MODE_LABEL)
  }

  frame(pointer: ScreenPoint): void {
    this.#hovered = this.#sectionPlaneCornerAt(pointer)
  }

  press(pointer: ScreenPoint): void {
    const { sectionPlanes } = this.#viewport.state.project
    const handle = this.#sectionPlaneCornerAt(pointer)
    this.#hovered = handle
    if (handle && sectionPlanes)
      new SectionPlaneDrag(this.#viewport, sectionPlanes, handle.kind, pointer).begin()
  }

  leave(): void {
    this.#hovered = undefined
  }

  changed({ sectionPlaneSettings, moveActive }: EditorState, previous: EditorState): void {
    if (!sectionPlaneSettings || (previous.moveActive && !moveActive)) this.#hovered = undefined
  }

  /** They follow the view, and are shown during a drag too. */
  indicators(): Object3D[] {
    const metresPerPixel = this.#viewport.stage.rig.metresPerPixel()
    return this.#handles().flatMap(handles => indicatorObjects(handles, metresPerPixel, this.#hovered))
  }

  /** The four handles of each plane. The plane being dragged keeps the rectangle that it was grabbed by. */
  #handles(): Handle[][] {
    const { state, gesture, stage } = this.#viewport
    const drag = gesture instanceof SectionPlaneDrag ? gesture : undefined
    const planes = drag?.sectionPlanes ?? state.project.sectionPlanes
    if (!state.sectionPlaneSettings || !planes) return []
    return PLANE_KINDS.map(kind => {
      if (drag?.plane !== kind) this.#rectangles.set(kind, rectangleInView(stage.rig, kind))
      return handlesOf(kind, this.#rectangles.get(kind)!, planes[kind].elevationM)
    })
  }

  #sectionPlaneCornerAt(at: ScreenPoint): Handle | undefined {
    const toScreen = this.#viewport.stage.rig.projector()
    return this.#handles()
      .flat()
      .map(handle => {
        const shown = toScreen(handle.point)
        return { ...handle, shown, distance: pixelsBetween(shown, at) }
      })
      .filter(({ shown, distance }) => isOnScreen(shown) && distance <= HANDLE_REACH_PX)
      .sort(
        (a, b) =>
          a.distance - b.distance ||
          a.shown.depth - b.shown.depth ||
          a.kind.localeCompare(b.kind) ||
          a.corner.localeCompare(b.corner),
      )[0]
  }
}
