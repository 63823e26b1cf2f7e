export { analyseEnvelope, answerRequest } from './engine/analysis.ts'
export { calculateEnvelope } from './engine/calculate-envelope.ts'
export { defaultConstructionNames } from './engine/construction-names.ts'
export {
  type DeltaWClass,
  deltaWClassRule,
  foldRussianCase,
  userDeltaW,
} from './engine/delta-w.ts'
export { mortarShare, validateExecution } from './engine/execution.ts'
export { isGapLayer, isMaterialLayer } from './engine/layer-kinds.ts'
export { layerDisplayName } from './engine/layer-name.ts'
export { layerConductivity, layerMassPerArea, layerVaporResistance } from './engine/layer-properties.ts'
export { defaultMasonryGeometry, type MigrationResult, migrateInput } from './engine/migration.ts'
export { layerMoistureCapacity, type MoistureCapacity } from './engine/moisture-capacity.ts'
export {
  closedAirLayerResistance,
  closedAirLayerTable,
  constructionKindNorms,
  degreeDays,
  type SurfaceCoefficients,
  surfaceCoefficients,
} from './engine/norms.ts'
export { buildPressurePlot, pressurePlotBox } from './engine/pressure-plot.ts'
export {
  buildEnvelopeProfile,
  envelopeProfilePoint,
  saturationCrossing,
  saturationExcess,
} from './engine/profile.ts'
export {
  buildSeasonalDetails,
  cumulativeMoistureHistory,
  thirdYearAccumulation,
} from './engine/seasonal-details.ts'
export { saturationPressure, saturationPressureNote } from './engine/vapor.ts'
export {
  type CatalogueScope,
  type ClimateBar,
  catalogueScope,
  monthlyClimateBars,
  type ResistanceTone,
  resistanceTone,
} from './engine/view-helpers.ts'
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
export * from './types.ts'
