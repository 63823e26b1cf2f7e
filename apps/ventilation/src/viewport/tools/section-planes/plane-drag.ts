import {
  clampSectionPlaneElevation,
  type SectionPlaneKind,
  type SectionPlanes,
  wholeMm,
} from '@marlox/ventilation-core'
import type { ScreenPoint } from '../../../scene/screen/projector.ts'
import type { TypedMeasurement } from '../../../shell/command-bus.ts'
import type { Viewport } from '../../viewport.ts'
import type { MoveState, ToolPicture } from '../tool.ts'
import { typedLengthM } from '../typed-length.ts'

/** A section plane on its way up or down. */
export class SectionPlaneDrag implements MoveState {
  readonly kind = 'plane-drag'
  readonly plane: SectionPlaneKind
  readonly #viewport: Viewport
  readonly #grabbed: SectionPlanes
  readonly #originElevationM: number
  readonly #start: ScreenPoint
  #elevationM: number

  constructor(viewport: Viewport, planes: SectionPlanes, plane: SectionPlaneKind, start: ScreenPoint) {
    this.plane = plane
    this.#viewport = viewport
    this.#grabbed = planes
    this.#start = start
    this.#originElevationM = planes[plane].elevationM
    this.#elevationM = this.#originElevationM
  }

  get sectionPlanes(): SectionPlanes {
    return { ...this.#grabbed, [this.plane]: { ...this.#grabbed[this.plane], elevationM: this.#elevationM } }
  }

  begin(): void {
    this.#viewport.beginGesture(this)
    this.#show('Перемещение секущей плоскости по оси Z')
  }

  frame(pointer: ScreenPoint): void {
    this.#follow(pointer)
    this.#show(`Z = ${wholeMm(this.#elevationM)} мм`)
  }

  press(pointer: ScreenPoint): void {
    this.#follow(pointer)
    this.#finish()
  }

  typed(typed: TypedMeasurement): void {
    const lengthM = typedLengthM(typed)
    if (!lengthM) return
    this.#lift(this.#deltaM() < 0 ? -lengthM : lengthM)
    this.#finish()
  }

  picture(): ToolPicture {
    return { planeElevationM: this.#elevationM }
  }

  #deltaM(): number {
    return this.#elevationM - this.#originElevationM
  }

  #follow({ y }: ScreenPoint): void {
    this.#lift((this.#start.y - y) * this.#viewport.stage.rig.metresPerPixel())
  }

  #lift(deltaM: number): void {
    const wantedM = this.#originElevationM + deltaM
    this.#elevationM = clampSectionPlaneElevation(this.#grabbed, this.plane, wantedM)
  }

  #show(label: string): void {
    const valueMm = wholeMm(Math.abs(this.#deltaM()))
    this.#viewport.state.setMeasurement({
      owner: 'move',
      label: 'Высота сечения',
      valueMm,
      editable: true,
      state: 'live',
    })
    this.#viewport.say(label)
  }

  #finish(): void {
    const moved = Math.abs(this.#deltaM()) > 1e-9
    if (moved) this.#viewport.state.setSectionPlaneElevation(this.plane, this.#elevationM)
    this.#viewport.endGesture(moved ? 'Секущая плоскость перемещена' : 'Нет смещения для перемещения')
  }
}
