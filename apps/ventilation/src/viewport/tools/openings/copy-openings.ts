import {
  copiedOpeningElevation,
  copyStrategies,
  endOffsetM,
  headHeightM,
  type OpeningAxisMode,
  openingsOfWall,
  oppositeEndpoint,
  type WallEndpoint,
  type WallOpening,
} from '@marlox/ventilation-core'
import type { ScreenPoint } from '../../../scene/screen/projector.ts'
import { CLICK_SLACK_PX, pixelsBetween } from '../../../scene/screen/screen-geometry.ts'
import type { TypedMeasurement } from '../../../shell/command-bus.ts'
import type { Pointer } from '../../pointing/sight.ts'
import type { Viewport } from '../../viewport.ts'
import type { MoveState, ToolKey, ToolPicture } from '../tool.ts'
import {
  EDGE_REACH_M,
  nearestWithin,
  type OpeningCandidate,
  openingCandidateAt,
  stripPlacementFields,
  typedPlace,
  withVerdict,
} from './candidate.ts'
import {
  type ElevationReference,
  isShiftedSemicolon,
  otherReference,
  typedSillM,
} from './elevation-reference.ts'
import { candidatePicture, positionReading } from './opening-readings.ts'
import { pointOnWallPlane, viewerFaceSide, wallAxis } from './wall-sight.ts'

const COPY_LABELS = { window: 'Копия окна X; Y', opening: 'Копия проёма X' }

const AXIS_BY_KEY: Partial<Record<string, OpeningAxisMode>> = {
  ArrowLeft: 'along',
  ArrowRight: 'along',
  ArrowUp: 'vertical',
  ArrowDown: 'vertical',
}

const SILL_REACH_M = 0.08

/** What copying takes over from the drag that it grew out of. */
interface DragOptions {
  axis?: OpeningAxisMode
  reference: ElevationReference
  /** The grabbing press. */
  start: ScreenPoint
  lastCursor: ScreenPoint
}

/** Copies of one opening, on any formed wall: each press or typed position places one, until Escape. */
export class OpeningCopy implements MoveState {
  readonly kind = 'copy'
  readonly #viewport: Viewport
  readonly #copySource: WallOpening
  readonly #start: ScreenPoint
  #windowAxis?: OpeningAxisMode
  #windowElevationReference: ElevationReference
  #windowAnchor: WallEndpoint
  #lastCursor: ScreenPoint
  #copyId = crypto.randomUUID()
  #copyCandidate?: OpeningCandidate
  /** Where the last copy was placed, until the pointer has left it. */
  #copyPausedAt?: ScreenPoint

  constructor(viewport: Viewport, source: WallOpening, held: OpeningCandidate, drag: DragOptions) {
    this.#viewport = viewport
    this.#copySource = source
    this.#start = drag.start
    this.#windowAxis = drag.axis
    this.#windowElevationReference = drag.reference
    this.#windowAnchor = held.anchor
    this.#lastCursor = drag.lastCursor
    this.#copyCandidate = this.#evaluateCopyCandidate({ ...held, id: this.#copyId })
  }

  begin(): void {
    this.#viewport.beginGesture(this)
    this.#viewport.hoveredId = undefined
    this.#viewport.state.setSelection([this.#copySource.id])
    this.#showCopyStatus()
  }

  frame(pointer: Pointer): void {
    if (this.#copyPausedAt && pixelsBetween(this.#copyPausedAt, pointer) <= CLICK_SLACK_PX) return
    this.#updateCopyCandidate(pointer)
    this.#showCopyStatus()
  }

  press(pointer: Pointer): void {
    if (pixelsBetween(this.#lastCursor, pointer) > 0) this.frame(pointer)
    this.#placeCopy()
  }

  typed(typed: TypedMeasurement): void {
    this.#applyTypedCopy(typed)
  }

  key(key: ToolKey): boolean {
    const { code, down, repeat, inMeasurementField } = key
    // In the measurement field, Tab comes as a command.
    const isTab = code === 'Tab' && !inMeasurementField
    const isShift = code.startsWith('Shift')
    const axis = AXIS_BY_KEY[code]
    if (down && !repeat) {
      if (isTab) this.cycleAnchor()
      else if (axis) this.#toggleAxis(axis)
      else if (isShift || isShiftedSemicolon(this.#viewport, key)) this.toggleReference()
    }
    return down && (isTab || isShift || axis !== undefined)
  }

  cycleAnchor(): void {
    this.#windowAnchor = oppositeEndpoint(this.#windowAnchor)
    this.#reconsider()
  }

  toggleReference(): void {
    if (this.#copySource.kind !== 'window') return
    this.#windowElevationReference = otherReference(this.#windowElevationReference)
    this.#reconsider()
  }

  picture(): ToolPicture {
    if (this.#copyCandidate)
      return candidatePicture(this.#viewport, this.#copyCandidate, this.#windowElevationReference)
    return this.#copyPausedAt ? {} : { freeOpening: this.#copySource }
  }

  #updateCopyCandidate(pointer: Pointer): void {
    const pointed = this.#heldAxis() === 'vertical' ? this.#aboveSource(pointer) : this.#onWall(pointer)
    this.#copyPausedAt = undefined
    this.#lastCursor = pointer
    this.#copyCandidate =
      pointed && this.#evaluateCopyCandidate(pointer.alt ? pointed : this.#snapped(pointed), pointer.alt)
  }

  #applyTypedCopy({ valueMm, secondaryValueMm }: TypedMeasurement): void {
    const viewport = this.#viewport
    const candidate = this.#copyCandidate
    if (!candidate) return
    // What an axis holds, the evaluation puts back.
    const place = typedPlace(viewport, candidate, valueMm)
    if (!place) return
    const sillHeightM = typedSillM(viewport, candidate, secondaryValueMm, this.#windowElevationReference)
    this.#copyCandidate = this.#evaluateCopyCandidate(
      { ...candidate, ...place, sillHeightM },
      viewport.pointer?.alt,
    )
    this.#placeCopy()
  }

  #toggleAxis(axis: OpeningAxisMode): void {
    if (this.#copySource.kind !== 'window') return
    this.#windowAxis = this.#windowAxis === axis ? undefined : axis
    this.#reconsider()
  }

  #reconsider(): void {
    this.#copyCandidate &&= this.#evaluateCopyCandidate(this.#copyCandidate)
    this.#showCopyStatus()
  }

  /** Alt sets the axis aside. */
  #heldAxis(): OpeningAxisMode | undefined {
    return this.#viewport.pointer?.alt ? undefined : this.#windowAxis
  }

  #onWall(at: ScreenPoint): OpeningCandidate | undefined {
    return openingCandidateAt(
      this.#viewport,
      at,
      { ...this.#copySource, id: this.#copyId },
      this.#windowAnchor,
    )
  }

  #aboveSource(at: ScreenPoint): OpeningCandidate | undefined {
    const viewport = this.#viewport
    const wall = wallAxis(viewport, this.#copySource.wallId)
    if (!wall) return undefined
    const ray = viewport.rayThrough(at)
    const met = pointOnWallPlane(wall, wall.start, ray)
    const sillHeightM = met
      ? met.z - wall.start.z
      : this.#copySource.sillHeightM + (this.#start.y - at.y) * viewport.stage.rig.metresPerPixel()
    const faceSide = viewerFaceSide(wall, ray)
    return {
      ...this.#copySource,
      id: this.#copyId,
      sillHeightM,
      anchor: this.#windowAnchor,
      faceSide,
      valid: true,
    }
  }

  /** Flush with the wall's ends, and beside, level with, above or below the openings of that wall. */
  #snapped(candidate: OpeningCandidate): OpeningCandidate {
    const { wallId, startOffsetM, sillHeightM } = candidate
    const widthM = candidate.widthMm / 1000
    const heightM = candidate.heightMm / 1000
    const others = openingsOfWall(this.#viewport.state.project.building, wallId)
    const lengthM = wallAxis(this.#viewport, wallId)?.lengthM ?? 0
    const offsetsM = [
      0,
      lengthM - widthM,
      ...others.flatMap(other => [other.startOffsetM - widthM, endOffsetM(other)]),
    ]
    const sillsM = others.flatMap(other => [
      other.sillHeightM,
      headHeightM(other),
      other.sillHeightM - heightM,
    ])
    return {
      ...candidate,
      startOffsetM: nearestWithin(startOffsetM, offsetsM, EDGE_REACH_M) ?? startOffsetM,
      sillHeightM: nearestWithin(sillHeightM, sillsM, SILL_REACH_M) ?? sillHeightM,
    }
  }

  /** The candidate held to the axis, and judged by the store's project. */
  #evaluateCopyCandidate(candidate: OpeningCandidate, ignoreAxis = false): OpeningCandidate {
    const { project } = this.#viewport.state
    const held = copiedOpeningElevation(project, this.#copySource, candidate, this.#windowAxis, ignoreAxis)
    return withVerdict(
      { ...held, anchor: this.#windowAnchor },
      copyStrategies[held.kind].evaluate(project, held),
    )
  }

  #placeCopy(): void {
    const viewport = this.#viewport
    const candidate = this.#copyCandidate
    const result =
      candidate?.valid && viewport.state.copyWallOpening(this.#copySource.id, stripPlacementFields(candidate))
    viewport.framePending = false
    if (!result) this.#showCopyStatus()
    else if (result.ok) this.#pause()
    else viewport.say(result.message)
  }

  #pause(): void {
    const viewport = this.#viewport
    viewport.keepGesture()
    this.#copyCandidate = undefined
    this.#copyId = crypto.randomUUID()
    this.#copyPausedAt = viewport.pointer ?? this.#lastCursor
    viewport.state.setMeasurement(undefined)
    viewport.say('Копия размещена. Укажите следующее положение или нажмите Escape')
  }

  #showCopyStatus(): void {
    const viewport = this.#viewport
    const candidate = this.#copyCandidate
    if (candidate) {
      const reading = positionReading(viewport, candidate, this.#windowElevationReference)
      viewport.state.setMeasurement({ owner: 'move', ...reading, label: COPY_LABELS[candidate.kind] })
      viewport.say(candidate.message ?? 'Копирование — щелчок или Enter. Escape — завершить')
    } else {
      viewport.state.setMeasurement(undefined)
      viewport.say('Копирование — наведите на стену. Escape — завершить')
    }
  }
}
