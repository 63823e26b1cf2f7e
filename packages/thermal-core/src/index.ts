export {
  type DeltaWClass,
  deltaWClassRule,
  foldRussianCase,
  userDeltaW,
} from './engine/delta-w.ts'
export {
  findCatalogueMaterial,
  materialCatalogue,
  materialDisplayCategory,
  materialDisplayName,
} from './materials/catalogue.ts'
export {
  type BrickMasonryTemplate,
  brickMasonryTemplates,
  type MasonryTemplate,
  masonryTemplates,
} from './materials/masonry.ts'
export {
  editMembraneField,
  type MembraneFields,
  membraneFieldValues,
  resistanceFromSd,
  sdFromResistance,
  tableVaporResistance,
  withMembraneResistance,
} from './materials/membrane-resistance.ts'
export {
  cloneMaterial,
  conductivityFor,
  defaultFrameExecution,
  defaultLogExecution,
  defaultMortarMaterial,
  defaultStudMaterial,
  formatOneDecimal,
  hasExecutionKind,
  isMetalMaterial,
  isPositiveNumber,
  logCupRatio,
  profileFlangeWidth,
  secondaryFractionOf,
} from './materials/operations.ts'
export type * from './types.ts'
