export * from './building/geometry/build-geometry.ts'
export * from './building/geometry/section-planes.ts'
export type * from './building/geometry/types.ts'
export * from './building/lookup.ts'
export * from './building/model.ts'
export * from './building/openings/copy.ts'
export * from './building/openings/edit.ts'
export * from './building/openings/face-distance.ts'
export { endOffsetM, headHeightM } from './building/openings/fit.ts'
export * from './building/openings/move.ts'
export {
  openingDisplayName,
  openingKindGenitive,
  openingKindLabel,
  openingTypeCode,
} from './building/openings/naming.ts'
export {
  type OpeningPlacement,
  openingChainSpan,
  validateOpeningPlacement,
} from './building/openings/placement.ts'
export * from './building/plan-vectors.ts'
export type * from './building/types.ts'
export * from './building/walls/anchors.ts'
export * from './building/walls/angles.ts'
export * from './building/walls/chain.ts'
export * from './building/walls/clearances.ts'
export * from './building/walls/draw-wall.ts'
export type { WallPatch } from './building/walls/wall-patch.ts'
export type * from './calculation/types.ts'
export * from './document/levels.ts'
export * from './document/lookup.ts'
export * from './document/move.ts'
export type * from './document/types.ts'
export * from './numbers.ts'
export * from './point.ts'
export type * from './store/building-actions-types.ts'
export type * from './store/state.ts'
export type * from './store/types.ts'
