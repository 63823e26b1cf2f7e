export {
  DISTRICT_PLACES,
  DISTRICT_VALUES,
  type DistrictPlace,
  districtValueText,
  isLeastValue,
  LOAD_UNITS,
  type Load,
} from './load-districts.ts'
export { layersOfSection, mapLayers } from './map-layers.ts'
export { writeNormDocuments } from './norm-documents.ts'
export { optimizeMaps } from './optimize-maps.ts'
