/** What the catalogue is open for: a further layer, another one in a layer's place, or a part of a layer. */
export type CatalogueMode = 'add' | 'replace' | 'pick'
