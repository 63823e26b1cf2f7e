import type { ReferenceManifest } from '@marlox/climate-selector'
import { useEffect, useState } from 'react'
import type { ReferenceDataClient } from '../data/reference-data-client.ts'

/** The current release of the reference, read again for each reload. */
export function useManifest(client: ReferenceDataClient, reloads: number) {
  const [manifest, setManifest] = useState<ReferenceManifest>()
  const [manifestError, setManifestError] = useState('')

  // biome-ignore lint/correctness/useExhaustiveDependencies: each reload asks anew
  useEffect(() => {
    let current = true
    client.manifest().then(
      next => {
        if (!current) return
        setManifest(next)
        setManifestError('')
      },
      failure => current && setManifestError(failure.message),
    )
    return () => {
      current = false
    }
  }, [client, reloads])

  return { manifest, manifestError }
}
