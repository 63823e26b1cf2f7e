/** Pairs a row of the fields (`data-build-up-field`) with its band in the drawing (`data-build-up-layer`). */
export type BuildUpLayer =
  'upperAir' | 'covering' | 'screed' | 'insulation' | 'slab' | 'bottomInsulation' | 'lowerAir'

/** By this class the connector lines find the column of the rows. */
export const FIELDS_COLUMN_CLASS = 'underfloor-section-fields'

/** Of an insulation under the slab, when it is first chosen. */
export const FIRST_UNDER_SLAB_MM = 50
