'use client'

import { analyticsFor, type PublicCounters } from '@marlox/product-analytics'
import { useEffect, useState } from 'react'
import type { FooterUsage } from '../../modules/site-footer.tsx'

const REFRESH_MS = 30_000

/** The public counters of the home page, and its own visits and actions in them. */
export function usePublicCounters(): FooterUsage {
  // Undefined until the first answer. A refresh that fails keeps the last totals and only sets
  // `unavailable`, so a caller has to look at both.
  const [totals, setTotals] = useState<PublicCounters>()
  const [unavailable, setUnavailable] = useState(false)

  useEffect(() => {
    const client = analyticsFor({
      product: 'home',
      endpoint: '/stat',
      // The fallback covers a document without a lang attribute, which reads as an empty string.
      language: () => document.documentElement.lang || 'ru',
    })
    if (!client) {
      setUnavailable(true)
      return
    }
    // An answer may arrive after unmounting; this keeps it from touching the state.
    let mounted = true
    const refresh = () =>
      client.counters().then(
        answer => {
          if (!mounted) return
          setTotals(answer)
          setUnavailable(false)
        },
        () => {
          if (mounted) setUnavailable(true)
        },
      )
    const unsubscribe = client.subscribe(refresh)
    client.start()
    // Both outcomes are handled inside refresh, so its promise can be dropped here.
    void refresh()
    const timer = setInterval(refresh, REFRESH_MS)
    return () => {
      mounted = false
      unsubscribe()
      clearInterval(timer)
    }
  }, [])

  return { totals, unavailable }
}
