import type { ReferenceManifest, ReferenceSection, SectionId } from '@marlox/climate-selector'
import type { SectionMap } from '../data/reference-data-client.ts'
import { SECTION_IDS } from '../data/section-ids.ts'

/** The map that goes with a section, or with its seismic value or geological process of an index. */
export function layerForSection(
  section: ReferenceSection | undefined,
  manifest: ReferenceManifest | undefined,
  index?: number,
): string | undefined {
  const layers = section?.layers?.filter(id => manifest?.layers.some(layer => layer.id === id)) ?? []
  if (section?.id === 'seismic' && index !== undefined) {
    return layers.find(id => id === ['seismic-a', 'seismic-b', 'seismic-c'][index])
  }
  if (section?.id === 'geology' && index !== undefined) {
    return layers.find(id => id === section.geology?.processes[index]?.layer)
  }
  const preferred = section?.id === 'geology' && layers.find(id => id === 'geology-landslide')
  return preferred || layers[0]
}

/** The section that a map belongs to. */
export function sectionForLayer(layer: string, sections: SectionMap): SectionId | undefined {
  return (
    SECTION_IDS.find(id => sections[id]?.layers?.includes(layer)) ??
    SECTION_IDS.find(id => id === layer || (isMapped(id) && layer.startsWith(`${id}-`)))
  )
}

function isMapped(id: SectionId): boolean {
  return id === 'seismic' || id === 'geology'
}
