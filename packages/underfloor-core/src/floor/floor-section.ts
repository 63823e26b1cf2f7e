import { isFiniteNumber, isPositive } from '../numbers.ts'
import {
  COVERINGS,
  type FloorCovering,
  INSULATIONS,
  type InsulationKind,
  SCREEDS,
  type ScreedKind,
  SLABS,
} from './materials.ts'
import { type FloorSlab, TIMBER_DECKS_MM } from './slab.ts'

/** The layers of a floor, from the room air down to the air or ground below. */
export interface FloorSection {
  /** Also the temperature of the surfaces around the floor. */
  airAboveC: number
  airBelowC: number
  /** The whole screed: the pipes lie inside it, on the insulation. */
  screedMm: number
  screedKind?: ScreedKind
  insulationMm: number
  insulationKind?: InsulationKind
  /** Takes the insulation out and keeps its thickness for its return. */
  insulationDisabled?: boolean
  covering?: FloorCovering
  slab?: FloorSlab
  /** Takes part only with a slab. */
  insulationBelowSlab?: { kind: InsulationKind; thicknessMm: number }
  lowerBoundary?: 'air' | 'ground'
}

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

function isKindOf(table: object, value: unknown): boolean {
  return typeof value === 'string' && Object.hasOwn(table, value)
}

function isLayerOf(table: object, value: unknown): value is { kind: string; thicknessMm: number } {
  return isRecord(value) && isKindOf(table, value.kind) && isPositive(value.thicknessMm)
}

function isFloorCovering(value: unknown): boolean {
  return isLayerOf(COVERINGS, value)
}

export function isFloorSlab(value: unknown): boolean {
  return isLayerOf(SLABS, value) && (value.kind !== 'timber' || value.thicknessMm > TIMBER_DECKS_MM)
}

function isInsulationKind(value: unknown): boolean {
  return isKindOf(INSULATIONS, value)
}

function isScreedKind(value: unknown): boolean {
  return isKindOf(SCREEDS, value)
}

function isAbsentOr(isValid: (value: unknown) => boolean, value: unknown): boolean {
  return value === undefined || isValid(value)
}

export function isFloorSection(value: unknown): value is FloorSection {
  return (
    isRecord(value) &&
    isFiniteNumber(value.airAboveC) &&
    isFiniteNumber(value.airBelowC) &&
    isPositive(value.screedMm) &&
    isPositive(value.insulationMm) &&
    isAbsentOr(isScreedKind, value.screedKind) &&
    isAbsentOr(isInsulationKind, value.insulationKind) &&
    isAbsentOr(flag => typeof flag === 'boolean', value.insulationDisabled) &&
    isAbsentOr(isFloorCovering, value.covering) &&
    isAbsentOr(isFloorSlab, value.slab) &&
    isAbsentOr(layer => isLayerOf(INSULATIONS, layer), value.insulationBelowSlab) &&
    isAbsentOr(medium => medium === 'air' || medium === 'ground', value.lowerBoundary)
  )
}

/** The insulation under the slab, while there is a slab to hold it. */
export function insulationUnderSlab(section: FloorSection): FloorSection['insulationBelowSlab'] {
  return section.slab && section.insulationBelowSlab
}
