export { type ClimateBar, MONTH_LABELS } from './climate-bars.ts'
export { validClimateProfile } from './climate-profile.ts'
export {
  climateQualityNote,
  climateSourceLabel,
  heatingPeriodNote,
  isOwnClimate,
  OWN_CLIMATE_SOURCE,
} from './climate-texts.ts'
export { climateValues } from './climate-values.ts'
export { validDatasetVersion, validSettlementCode } from './dataset-version.ts'
export { fetchSettlementApi } from './fetch-settlement-api.ts'
export { DEEPEST_FREEZING_M, freezingSection } from './freezing-section.ts'
export {
  isTypedInto,
  type MonthlySeries,
  withClimateConditions,
  withMonth,
  withOwnClimate,
} from './kept-climates.ts'
export { placeLabel } from './place-label.ts'
export type * from './reference-types.ts'
export { normalizeClimateQuery } from './search/climate-query.ts'
export { ClimateSearchClient } from './search/climate-search-client.ts'
export { fetchSettlementSearch } from './search/fetch-settlement-search.ts'
export { searchEmbeddedProfiles } from './search/search-embedded-profiles.ts'
export type * from './types.ts'
