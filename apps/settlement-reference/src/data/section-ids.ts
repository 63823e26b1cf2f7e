import type { SectionId } from '@marlox/climate-selector'

/** The sections in the order of tables and look-ups. */
export const SECTION_IDS: readonly SectionId[] = [
  'climate',
  'seismic',
  'snow',
  'wind',
  'ice',
  'moisture',
  'light',
  'freezing',
  'road',
  'geology',
]
