export { layersOfSection, mapLayers } from './map-layers.ts'
export { writeNormDocuments } from './norm-documents.ts'
export { type MapFile, optimizeMaps } from './optimize-maps.ts'
