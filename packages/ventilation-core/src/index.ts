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
export { detectClashes } from './calculation/clashes.ts'
export { resultsBySegment, segmentLengthM } from './calculation/duct-measures.ts'
export { detectFittings } from './calculation/fittings.ts'
export { calculateProject } from './calculation/network.ts'
export {
  type CalculationReply,
  type CalculationRequest,
  handleCalculationRequest,
} from './calculation/run.ts'
export { formatSectionLabel, sectionSizeMm } from './calculation/sections.ts'
export type * from './calculation/types.ts'
export { COMPONENT_KINDS } from './document/component-kinds.ts'
export { createDefaultProject } from './document/default-project.ts'
export type * from './document/duct-section.ts'
export * from './document/levels.ts'
export * from './document/loading/load-project.ts'
export { normalizeProjectDocument } from './document/loading/normalize-document.ts'
export { normalizeSystems } from './document/loading/normalize-systems.ts'
export * from './document/lookup.ts'
export * from './document/network/move.ts'
export * from './document/section-planes.ts'
export * from './document/selection.ts'
export * from './document/systems.ts'
export type * from './document/types.ts'
export { underlayCorners, underlayPoint } from './document/underlays.ts'
export * from './document/visibility.ts'
export { shortId, toM3h } from './exports/calculated-ducts.ts'
export * from './exports/exported-file.ts'
export { exportIfc } from './exports/ifc.ts'
export { exportCalculationPdf } from './exports/report.ts'
export { exportCalculationXlsx } from './exports/spreadsheet.ts'
export * from './numbers.ts'
export * from './point.ts'
export type { ActionResult } from './store/action-result.ts'
export type * from './store/building-actions-types.ts'
export * from './store/editor-store.ts'
export type * from './store/state.ts'
export type * from './store/types.ts'
