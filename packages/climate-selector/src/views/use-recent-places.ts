import { readStored, writeStored } from '@marlox/ui'
import { useState } from 'react'

const RECENT_LIMIT = 5

/** The ids of the places chosen last, newest first, and the way to add one. */
export function useRecentPlaces(key: string): [ids: string[], remember: (id: string) => void] {
  const [ids, setIds] = useState(() => storedIds(key))

  function remember(id: string) {
    const next = [id, ...ids.filter(other => other !== id)].slice(0, RECENT_LIMIT)
    setIds(next)
    writeStored(key, JSON.stringify(next))
  }

  return [ids, remember]
}

function storedIds(key: string): string[] {
  try {
    const stored: unknown = JSON.parse(readStored(key) ?? '[]')
    return Array.isArray(stored) ? stored.filter(id => typeof id === 'string').slice(0, RECENT_LIMIT) : []
  } catch {
    return []
  }
}
