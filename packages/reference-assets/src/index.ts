export { layersOfSection, mapLayers } from './map-layers.ts'
export { writeNormDocuments } from './norm-documents.ts'
export { optimizeMaps } from './optimize-maps.ts'
