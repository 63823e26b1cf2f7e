import { useEffect, useState } from 'react'
import type { ProductAnalytics } from './product-analytics.ts'
import type { PublicCounters } from './wire.ts'

const REFRESH_MS = 30_000

/** Starts a page's statistics and follows the counters of its product; nothing while they cannot be read. */
export function useCounters(client: ProductAnalytics | undefined): PublicCounters | undefined {
  const [counters, setCounters] = useState<PublicCounters>()
  useEffect(() => {
    if (!client) return
    let shown = true
    const refresh = () =>
      client.counters().then(
        next => shown && setCounters(next),
        () => shown && setCounters(undefined),
      )
    client.start()
    void refresh()
    const unsubscribe = client.subscribe(refresh)
    const timer = setInterval(refresh, REFRESH_MS)
    return () => {
      shown = false
      unsubscribe()
      clearInterval(timer)
    }
  }, [client])
  return counters
}
