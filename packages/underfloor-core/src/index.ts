export type { LayingPattern } from './contour/contour-layout.ts'
export { type ContourHydraulics, contourHydraulics, PRESSURE_LIMIT_PA } from './contour/hydraulics.ts'
export {
  PIPE_SIZES,
  PIPE_SPACINGS,
  type PipeLoop,
  type PipeSize,
  pipeLoopOf,
  TEMPERATURE_DROPS,
} from './contour/pipe-loop.ts'
export { isWaterTooCool } from './contour/water-cooling.ts'
export type {
  AutoFlags,
  RippleLimit,
  SectionInput,
  SectionReply,
  SectionRequest,
  SelectionRequest,
} from './contract.ts'
export {
  coveringDescription,
  insulationDescription,
  screedDescription,
  slabDescription,
} from './floor/descriptions.ts'
export {
  type FloorSection,
  insulationUnderSlab,
  isFloorSection,
  isFloorSlab,
  isRecord,
} from './floor/floor-section.ts'
export { GROUND_RESISTANCE, lowerBoundaryOf } from './floor/lower-boundary.ts'
export {
  COVERING_OPTIONS,
  COVERINGS,
  type CoveringKind,
  type FloorCovering,
  INSULATIONS,
  type InsulationKind,
  insulationMaterial,
  kindsOf,
  layerResistance,
  SCREEDS,
  SLABS,
  screedMaterial,
} from './floor/materials.ts'
export { type FloorSlab, slabLayer, slabResistance } from './floor/slab.ts'
export { cleaned, isFiniteNumber, isPositive } from './numbers.ts'
export {
  heatPerArea,
  type SectionProfilePoint,
  type SectionResult,
  surfaceRipple,
  temperatureRange,
} from './section/section-result.ts'
export { targetSurfaceForLoad } from './section/surface-exchange.ts'
export { HIGHEST_SUPPLY_C } from './selection/fit-surface.ts'
export { isLackOfVariants } from './selection/messages.ts'
