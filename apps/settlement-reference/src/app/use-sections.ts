import type { ReferenceManifest, SettlementPlace } from '@marlox/climate-selector'
import { useEffect, useState } from 'react'
import type { ReferenceDataClient, SectionMap } from '../data/reference-data-client.ts'
import { SECTION_IDS } from '../data/section-ids.ts'
import { DEFAULT_PLACE, storePlace } from './stored-place.ts'

const noSections: SectionMap = {}

/** All sections of the chosen place, and the place as the current release knows it. */
export function useSections(
  client: ReferenceDataClient,
  chosen: SettlementPlace,
  manifest: ReferenceManifest | undefined,
  reloads: number,
) {
  const [loaded, setLoaded] = useState<{ place: SettlementPlace; sections: SectionMap }>()
  const [loading, setLoading] = useState(false)
  const [sectionsError, setSectionsError] = useState('')

  // biome-ignore lint/correctness/useExhaustiveDependencies: each reload asks anew
  useEffect(() => {
    setLoaded(undefined)
    setSectionsError('')
    if (!manifest) return
    let current = true
    setLoading(true)
    const load = async () => {
      const place = await client.refreshedPlace(chosen, manifest.version)
      const sections = await client.sections(place, SECTION_IDS, manifest.version)
      if (!current) return
      if (chosen !== DEFAULT_PLACE) storePlace(place)
      setLoaded({ place, sections })
    }
    load()
      .catch(failure => current && setSectionsError(failure.message))
      .finally(() => current && setLoading(false))
    return () => {
      current = false
    }
  }, [client, chosen, manifest, reloads])

  return { place: loaded?.place ?? chosen, sections: loaded?.sections ?? noSections, loading, sectionsError }
}
