import {
  collinearWallChain,
  distanceAlong,
  endOffsetM,
  listedOpenings,
  movedInPlan,
  moveOpeningAlongChain,
  type OpeningAxisMode,
  type OpeningPlacement,
  openingKindGenitive,
  openingsOf,
  openingsOfWall,
  oppositeEndpoint,
  type Point3,
  type ProjectFile,
  planDot,
  roundToMm,
  type WallEndpoint,
  type WallOpening,
  withOpenings,
} from '@marlox/ventilation-core'
import type { ScreenPoint } from '../../../scene/screen/projector.ts'
import type { TypedMeasurement } from '../../../shell/command-bus.ts'
import type { PickHit } from '../../pointing/pick.ts'
import type { Pointer } from '../../pointing/sight.ts'
import type { Viewport } from '../../viewport.ts'
import type { MoveState, ToolKey, ToolPicture } from '../tool.ts'
import { EDGE_REACH_M, nearestWithin, type OpeningCandidate, typedOffsetM } from './candidate.ts'
import { OpeningCopy } from './copy-openings.ts'
import {
  type ElevationReference,
  isShiftedSemicolon,
  otherReference,
  typedSillM,
} from './elevation-reference.ts'
import { candidatePicture, positionReading } from './opening-readings.ts'
import {
  type FaceSide,
  pointOnWallPlane,
  sightAcross,
  viewerFaceSide,
  type WallAxis,
  wallAxis,
} from './wall-sight.ts'

const AXIS_LABELS: Record<OpeningAxisMode, string> = {
  along: 'Перемещение вдоль стены',
  vertical: 'Перемещение по оси Z',
}

/** A plane that is seen more edge-on than this cannot be pointed at: a wall in a plan, a level in an elevation. */
const GRAZING_SIGHT = 0.2

interface Grip {
  opening: WallOpening
  wall: WallAxis
  origin: Point3
  start: ScreenPoint
}

/** Along the grabbed opening's wall, and upwards. */
interface Travel {
  alongM: number
  upM: number
}

/** A press of the move tool on a window or a doorway. */
export function grabOpening(viewport: Viewport, hit: PickHit, start: ScreenPoint): void {
  const { project, selectedIds, setSelection } = viewport.state
  const opening = viewport.geometry().openingById.get(hit.objectId)
  const wall = opening && wallAxis(viewport, opening.wallId)
  if (!opening || !wall) return

  const isSelected = selectedIds.includes(opening.id)
  const selected = listedOpenings(project.building, selectedIds).filter(({ kind }) => kind === opening.kind)
  const chainWallIds = new Set(collinearWallChain(project.building, project.floors, opening.wallId)?.wallIds)
  const together = isSelected && selected.every(({ wallId }) => chainWallIds.has(wallId))
  if (!isSelected) setSelection([opening.id])
  new OpeningDrag(
    viewport,
    { opening, wall, origin: hit.point, start },
    together ? selected : [opening],
  ).begin()
}

/** Openings that slide along their chain of walls, from the grabbing press to a second one or a typed position. */
class OpeningDrag implements MoveState {
  readonly kind = 'opening-drag'
  project?: ProjectFile
  readonly #viewport: Viewport
  readonly #grip: Grip
  readonly #windowOpenings: WallOpening[]
  readonly #ids: string[]
  readonly #windowFaceSide: FaceSide
  readonly #wallEdgeOn: boolean
  readonly #levelEdgeOn: boolean
  #windowAnchor: WallEndpoint = 'start'
  #windowElevationReference: ElevationReference = 'absolute'
  #windowAxis?: OpeningAxisMode
  #travel: Travel = { alongM: 0, upM: 0 }
  #placements: OpeningPlacement[]
  #lastCursor: ScreenPoint

  constructor(viewport: Viewport, grip: Grip, openings: WallOpening[]) {
    const ray = viewport.rayThrough(grip.start)
    this.#viewport = viewport
    this.#grip = grip
    this.#windowOpenings = openings
    this.#ids = openings.map(({ id }) => id)
    this.#windowFaceSide = viewerFaceSide(grip.wall, ray)
    this.#wallEdgeOn = Math.abs(sightAcross(grip.wall, ray)) < GRAZING_SIGHT
    this.#levelEdgeOn = Math.abs(ray.direction.z) < GRAZING_SIGHT
    this.#placements = openings.map(opening => ({ opening, valid: true }))
    this.#lastCursor = grip.start
  }

  begin(): void {
    const { opening, origin } = this.#grip
    this.#viewport.beginGesture(this)
    this.#viewport.hoveredId = opening.id
    this.#showReading('live')
    this.#viewport.state.setHover(origin, `Перемещение ${openingKindGenitive(opening)} по стене`)
  }

  frame(pointer: Pointer): void {
    const snapPoint = this.#follow(pointer)
    const free = `${snapPoint ? 'Привязка' : 'Перемещение'} ${openingKindGenitive(this.#grip.opening)}`
    this.#showReading()
    this.#viewport.state.setHover(
      snapPoint,
      this.#refusal() ?? (this.#windowAxis ? AXIS_LABELS[this.#windowAxis] : free),
    )
  }

  press(pointer: Pointer): void {
    this.#follow(pointer)
    this.#finish()
  }

  /** The distance is that of the dimension on the screen, from whatever the opening has been dragged next to. */
  typed({ valueMm, secondaryValueMm }: TypedMeasurement): void {
    const held = this.#held()
    const offsetM = typedOffsetM(this.#viewport, held, valueMm, this.#ids)
    if (offsetM === undefined) return
    this.#displace({
      alongM: this.#travel.alongM + (offsetM - held.startOffsetM) * this.#senseOf(held.wallId),
      upM:
        typedSillM(this.#viewport, held, secondaryValueMm, this.#windowElevationReference) -
        this.#grip.opening.sillHeightM,
    })
    this.#finish()
  }

  key(key: ToolKey): boolean {
    const { code, down, repeat, inMeasurementField } = key
    if (!down || inMeasurementField) return false
    const isWindow = this.#grip.opening.kind === 'window'
    const axis = code === 'ArrowRight' ? 'along' : code === 'ArrowUp' && isWindow ? 'vertical' : undefined
    if (repeat) return axis !== undefined || code === 'Tab'

    if (axis) {
      this.#windowAxis = this.#windowAxis === axis ? undefined : axis
      this.#viewport.framePending = true
    } else if (code === 'Tab') this.cycleAnchor()
    else if (isWindow && (code.startsWith('Shift') || isShiftedSemicolon(this.#viewport, key))) {
      this.#windowElevationReference = otherReference(this.#windowElevationReference)
      this.#showReading()
    }
    return axis !== undefined || code === 'Tab'
  }

  cycleAnchor(): void {
    this.#windowAnchor = oppositeEndpoint(this.#windowAnchor)
    this.#showReading()
  }

  startCopy(): void {
    const { opening: source, start } = this.#grip
    const options = {
      axis: this.#windowAxis,
      reference: this.#windowElevationReference,
      start,
      lastCursor: this.#lastCursor,
    }
    new OpeningCopy(this.#viewport, source, this.#held(), options).begin()
  }

  picture(): ToolPicture {
    const { placement, windowDimensions } = candidatePicture(
      this.#viewport,
      this.#held(),
      this.#windowElevationReference,
      this.#ids,
    )
    return { placement: placement && { ...placement, anchor: undefined }, windowDimensions }
  }

  /** Follows the pointer, and gives the point that the anchored edge has snapped to. */
  #follow(pointer: Pointer): Point3 | undefined {
    const pointed = this.#travelTo(pointer)
    if (!pointed) return undefined
    this.#lastCursor = pointer
    const upM =
      this.#windowAxis === 'along' || this.#grip.opening.kind === 'opening' ? 0 : roundToMm(pointed.upM)
    if (this.#windowAxis === 'vertical') {
      this.#displace({ alongM: 0, upM })
      return undefined
    }

    const { opening, wall, origin } = this.#grip
    const edgeM = this.#windowAnchor === 'start' ? opening.startOffsetM : endOffsetM(opening)
    const targetM = pointer.alt
      ? undefined
      : nearestWithin(edgeM + pointed.alongM, this.#snapTargetsM(), EDGE_REACH_M)
    // A snapped travel is not rounded: half a millimetre too far, and the opening would overlap what it touches.
    this.#displace({ alongM: targetM === undefined ? roundToMm(pointed.alongM) : targetM - edgeM, upM })
    return targetM === undefined
      ? undefined
      : { ...movedInPlan(wall.start, wall.direction, targetM), z: origin.z }
  }

  /**
   * The grabbed point stays under the pointer. A wall seen edge-on is a mere line, along which the pointer can tell
   * only one thing: the height when the view is level or the axis upright, else the place.
   */
  #travelTo(pointer: ScreenPoint): Travel | undefined {
    const viewport = this.#viewport
    const { wall, origin, start } = this.#grip
    if (this.#wallEdgeOn && (this.#levelEdgeOn || this.#windowAxis === 'vertical'))
      return { alongM: 0, upM: (start.y - pointer.y) * viewport.stage.rig.metresPerPixel() }
    const point = this.#wallEdgeOn
      ? viewport.onPlane(pointer, origin.z)
      : pointOnWallPlane(wall, origin, viewport.rayThrough(pointer))
    return point && { alongM: distanceAlong(origin, wall.direction, point), upM: point.z - origin.z }
  }

  #snapTargetsM(): number[] {
    const edgesM = openingsOfWall(this.#viewport.state.project.building, this.#grip.opening.wallId).flatMap(
      other => (this.#ids.includes(other.id) ? [] : [other.startOffsetM, endOffsetM(other)]),
    )
    return [0, this.#grip.wall.lengthM, ...edgesM]
  }

  #displace(travel: Travel): void {
    if (travel.alongM === this.#travel.alongM && travel.upM === this.#travel.upM) return
    const { project } = this.#viewport.state
    const { building, floors } = project
    const { wallId } = this.#grip.opening
    this.#travel = travel
    this.#placements = this.#windowOpenings.map(opening =>
      moveOpeningAlongChain(building, floors, opening, wallId, travel.alongM, travel.upM, this.#ids),
    )
    const moved = new Map(this.#placements.map(({ opening }) => [opening.id, opening]))
    const openings = openingsOf(building).map(opening => moved.get(opening.id) ?? opening)
    this.project =
      building && !this.#refusal() ? { ...project, building: withOpenings(building, openings) } : undefined
  }

  #refusal(): string | undefined {
    return this.#placements.find(placement => !placement.valid)?.message
  }

  /** −1 for a wall of the chain that was drawn against the grabbed one. */
  #senseOf(wallId: string): 1 | -1 {
    const wall = wallAxis(this.#viewport, wallId)
    return wall && planDot(wall.direction, this.#grip.wall.direction) < 0 ? -1 : 1
  }

  /** The grabbed opening where the hand has taken it, whether or not it may stand there. */
  #held(): OpeningCandidate {
    const { opening: grabbed } = this.#grip
    const { alongM, upM } = this.#travel
    const placement = this.#placements[this.#ids.indexOf(grabbed.id)]!
    const onNoWall = !placement.valid && placement.reason === 'joint'
    const opening = onNoWall
      ? { ...grabbed, startOffsetM: grabbed.startOffsetM + alongM, sillHeightM: grabbed.sillHeightM + upM }
      : placement.opening
    // Edges and faces are named by the wall's own direction, while the user keeps looking at the same ones.
    const reversed = this.#senseOf(opening.wallId) < 0
    return {
      ...opening,
      anchor: reversed ? oppositeEndpoint(this.#windowAnchor) : this.#windowAnchor,
      faceSide: reversed === this.#windowFaceSide < 0 ? 1 : -1,
      valid: !this.#refusal(),
    }
  }

  #showReading(state?: 'live'): void {
    const reading = positionReading(this.#viewport, this.#held(), this.#windowElevationReference, this.#ids)
    this.#viewport.state.setMeasurement({ owner: 'move', ...reading, state: state ?? reading.state })
  }

  #finish(): void {
    const message = this.#refusal()
    const moved = this.#placements.map(({ opening }) => opening)
    const result = message ? { ok: false, message } : this.#viewport.state.moveWallOpenings(moved)
    const done = `Перемещение ${openingKindGenitive(this.#grip.opening)} завершено`
    this.#viewport.endGesture(result.ok ? done : result.message)
  }
}
