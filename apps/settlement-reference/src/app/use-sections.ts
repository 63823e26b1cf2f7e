import type { ReferenceManifest, SettlementPlace } from '@marlox/climate-selector'
import { useEffect, useState } from 'react'
import type { ReferenceDataClient, SectionMap } from '../data/reference-data-client.ts'
import { SECTION_IDS } from '../data/section-ids.ts'
import { refreshStoredPlace } from './stored-place.ts'

const NO_SECTIONS: SectionMap = {}

/** All sections of the chosen place, and the place as the current release knows it. */
export function useSections(
  client: ReferenceDataClient,
  chosen: SettlementPlace,
  manifest: ReferenceManifest | undefined,
  reloads: number,
) {
  const [loaded, setLoaded] = useState<{ place: SettlementPlace; sections: SectionMap }>()
  const [sectionsError, setSectionsError] = useState('')

  // biome-ignore lint/correctness/useExhaustiveDependencies: each reload asks anew
  useEffect(() => {
    setLoaded(undefined)
    setSectionsError('')
    if (!manifest) return
    let current = true
    client
      .boundPlace(chosen)
      .then(bound =>
        Promise.all([
          client.refreshedPlace(bound, manifest.version),
          client.sections(bound, SECTION_IDS, manifest.version),
        ]),
      )
      .then(([place, sections]) => {
        if (!current) return
        refreshStoredPlace(chosen, place)
        setLoaded({ place, sections })
      })
      .catch(failure => current && setSectionsError(failure.message))
    return () => {
      current = false
    }
  }, [client, chosen, manifest, reloads])

  return {
    place: loaded?.place ?? chosen,
    sections: loaded?.sections ?? NO_SECTIONS,
    loading: !loaded && !sectionsError,
    sectionsError,
  }
}
