import {
  addPoints,
  applyMoveDelta,
  byId,
  distance3d,
  dot3d,
  findWallClearances,
  type Point3,
  type ProjectFile,
  pointAtClearance,
  pointAtRatio,
  subtractPoints,
  type WallClearance,
  wholeMm,
} from '@marlox/ventilation-core'
import type { ScreenPoint } from '../../../scene/screen/projector.ts'
import type { TypedMeasurement } from '../../../shell/command-bus.ts'
import type { PickHit } from '../../pointing/pick.ts'
import { type Pointer, riseBetween } from '../../pointing/sight.ts'
import { isAimedAt, type SnapResult, toGridStep } from '../../pointing/snap.ts'
import type { Viewport } from '../../viewport.ts'
import type { MoveState, ToolKey, ToolPicture } from '../tool.ts'
import { typedLengthM } from '../typed-length.ts'
import { expandMovedIds } from './moved-ids.ts'

const AT_REST: Point3 = { x: 0, y: 0, z: 0 }

const lengthOf = (vector: Point3) => distance3d(AT_REST, vector)
const scaled = (vector: Point3, factor: number) => pointAtRatio(AT_REST, vector, factor)
const inSteps = ({ x, y, z }: Point3) => ({ x: toGridStep(x), y: toGridStep(y), z: toGridStep(z) })
const directionOf = (vector: Point3) =>
  lengthOf(vector) > 1e-6 ? scaled(vector, 1 / lengthOf(vector)) : undefined

/** Network objects, underlays and sketched walls on their way: from the grabbing press to a second one or a typed value. */
export class PlainMove implements MoveState {
  readonly kind = 'plain'
  project: ProjectFile
  readonly #viewport: Viewport
  readonly #selectionIds: readonly string[]
  readonly #excludedIds: ReadonlySet<string>
  readonly #origin: Point3
  readonly #start: ScreenPoint
  readonly #wallGripId?: string
  #delta = AT_REST
  #vertical = false
  #lockedDirection?: Point3
  #clearanceSide?: WallClearance['side']

  constructor(viewport: Viewport, selectionIds: readonly string[], grip: PickHit, start: ScreenPoint) {
    const onWall = grip.objectType === 'wall'
    this.project = viewport.state.project
    this.#viewport = viewport
    this.#selectionIds = selectionIds
    this.#excludedIds = expandMovedIds(this.project, selectionIds)
    this.#origin = onWall ? { ...grip.point, z: viewport.levelElevationM() } : grip.point
    this.#start = start
    this.#wallGripId = onWall && selectionIds.includes(grip.objectId) ? grip.objectId : undefined
    this.#clearanceSide = this.#clearances()[0]?.side
  }

  begin(): void {
    this.#viewport.beginGesture(this)
    this.#showMeasurement()
    this.#viewport.state.setHover(this.#origin, 'Укажите точку назначения')
  }

  frame(pointer: Pointer): void {
    const { point: snapPoint, label: snapLabel = 'Перемещение' } = this.#updateMoveDrag(pointer) ?? {}
    this.#showMeasurement()
    const { setHover } = this.#viewport.state
    if (this.#vertical) setHover(undefined, 'Перемещение по оси Z')
    else if (this.#lockedDirection) setHover(undefined, 'Вектор перемещения зафиксирован')
    else setHover(snapPoint, snapLabel)
  }

  press(pointer: Pointer): void {
    this.#updateMoveDrag(pointer)
    this.#finish(this.#delta)
  }

  typed(typed: TypedMeasurement): void {
    const delta = this.#typedDelta(typed)
    if (delta) this.#finish(delta)
  }

  key({ code, down, repeat, inMeasurementField }: ToolKey): boolean {
    const walls = byId(this.project.building?.walls)
    if (code !== 'ArrowUp' || !down || inMeasurementField || this.#selectionIds.some(id => walls.has(id)))
      return false
    if (repeat) return true
    this.#vertical = !this.#vertical
    this.#lockedDirection = undefined
    this.#viewport.framePending = true
    return true
  }

  cycleAnchor(): void {
    const clearances = this.#clearances()
    if (clearances.length === 0) return
    const current = clearances.findIndex(({ side }) => side === this.#clearanceSide)
    this.#clearanceSide = clearances[(current + 1) % clearances.length]!.side
    this.#showMeasurement()
  }

  picture(): ToolPicture {
    return {
      auxiliaryDimensions: this.#clearances().map(({ side, start, end, distanceM }) => ({
        id: `clearance-${side}`,
        start,
        end,
        text: `${wholeMm(distanceM)} мм`,
        active: side === this.#clearanceSide,
      })),
    }
  }

  /** Follows the pointer, and gives the object that it has snapped to. */
  #updateMoveDrag(pointer: Pointer): SnapResult | undefined {
    if (this.#vertical) {
      const riseM = riseBetween(this.#viewport.sight(), this.#origin, this.#start, pointer)
      this.#displace({ x: 0, y: 0, z: toGridStep(riseM) })
      return undefined
    }
    const snap = this.#viewport.snap(pointer, {
      levelElevationM: this.#origin.z,
      grip: this.#origin,
      excludedIds: this.#excludedIds,
    })
    if (!snap) return undefined
    const travel = { ...subtractPoints(snap.point, this.#origin), z: 0 }
    const free = snap.geometrySnap ? travel : inSteps(pointer.alt ? travel : this.#straight(travel, pointer))
    const lock = pointer.shift ? (this.#lockedDirection ?? directionOf(free)) : undefined
    this.#lockedDirection = lock
    this.#displace(lock ? inSteps(scaled(lock, dot3d(free, lock))) : free)
    return snap.geometrySnap ? snap : undefined
  }

  /** Along one axis, if the hand may have meant that. */
  #straight(travel: Point3, pointer: Pointer): Point3 {
    const along =
      Math.abs(travel.x) < Math.abs(travel.y) ? { ...AT_REST, y: travel.y } : { ...AT_REST, x: travel.x }
    const toScreen = this.#viewport.stage.rig.projector()
    return isAimedAt(toScreen(addPoints(this.#origin, along)), pointer) ? along : travel
  }

  #displace(delta: Point3): void {
    if (distance3d(delta, this.#delta) === 0) return
    this.#delta = delta
    this.project = applyMoveDelta(this.#viewport.state.project, {
      selectionIds: this.#selectionIds,
      delta,
    }).project
  }

  #typedDelta(typed: TypedMeasurement): Point3 | undefined {
    const clearance = this.#clearance()
    if (clearance) return pointAtClearance(this.#delta, clearance, (typed.valueMm ?? Number.NaN) / 1000)
    const lengthM = typedLengthM(typed)
    const direction = this.#vertical
      ? { x: 0, y: 0, z: this.#delta.z < 0 ? -1 : 1 }
      : directionOf(this.#delta)
    return lengthM && direction ? scaled(direction, lengthM) : undefined
  }

  #finish(delta: Point3): void {
    const viewport = this.#viewport
    const request = { selectionIds: this.#selectionIds, delta }
    const { changed, lockedUnderlayIds } = applyMoveDelta(viewport.state.project, request)
    const moved = changed && viewport.state.moveSelection(request)
    // The store has said why it refused.
    if (changed && !moved) viewport.endGesture()
    else if (lockedUnderlayIds.length > 0) viewport.endGesture('Заблокированная подложка не перемещена')
    else viewport.endGesture(moved ? 'Перемещение завершено' : 'Нет смещения для перемещения')
  }

  #clearances(): WallClearance[] {
    const { building, floors } = this.project
    return this.#wallGripId ? findWallClearances(building, floors, this.#wallGripId, this.#selectionIds) : []
  }

  #clearance(): WallClearance | undefined {
    return this.#clearances().find(({ side }) => side === this.#clearanceSide)
  }

  /** A plan does not show which way things go up and down, and a typed height goes there, too. */
  #label(): string {
    if (!this.#vertical) return 'Смещение'
    return this.#delta.z < 0 ? 'Высота вниз' : 'Высота'
  }

  #showMeasurement(): void {
    const clearance = this.#clearance()
    const reading = clearance
      ? {
          label: clearance.side === 'left' ? 'Зазор слева' : 'Зазор справа',
          valueMm: wholeMm(clearance.distanceM),
          inputKind: 'wall-clearance' as const,
        }
      : { label: this.#label(), valueMm: wholeMm(lengthOf(this.#delta)) }
    this.#viewport.state.setMeasurement({ owner: 'move', ...reading, editable: true, state: 'live' })
  }
}
