import { analyticsFor, type ProductAnalytics, useCounters } from '@marlox/product-analytics'
import { useCallback, useEffect, useState } from 'react'
import { currentLanguage } from '../../language/current-language.ts'
import {
  type CuttingUsageEvent,
  type CuttingUsageTotals,
  cuttingVisitorId,
  postCuttingUsage,
} from './usage-route.ts'

export interface UsageCounters {
  /** Null while there are none to show. */
  totals: CuttingUsageTotals | null
  unavailable: boolean
  /** The statistics service counts visits; the site's usage route counts distinct browsers. */
  countsVisits: boolean
  countCalculationClick: () => void
}

const statistics = analyticsFor({ product: 'cutting', endpoint: '/stat', language: currentLanguage })

function useStatisticsCounters(client: ProductAnalytics): UsageCounters {
  const counters = useCounters(client)
  return {
    totals: counters ? { visitors: counters.visits, calculations: counters.actions } : null,
    unavailable: !counters,
    countsVisits: true,
    countCalculationClick: () => client.calculate(),
  }
}

function useRouteCounters(): UsageCounters {
  const [totals, setTotals] = useState<CuttingUsageTotals | null>(null)
  const [unavailable, setUnavailable] = useState(false)
  const report = useCallback((event: CuttingUsageEvent) => {
    postCuttingUsage(event).then(
      answer => {
        // Answers may overtake each other, and the totals only grow.
        setTotals(shown => ({
          visitors: Math.max(shown?.visitors ?? 0, answer.visitors),
          calculations: Math.max(shown?.calculations ?? 0, answer.calculations),
        }))
        setUnavailable(false)
      },
      () => setUnavailable(true),
    )
  }, [])
  useEffect(() => report({ kind: 'visit', id: cuttingVisitorId() }), [report])
  return {
    totals,
    unavailable,
    countsVisits: false,
    countCalculationClick: () => report({ kind: 'calculate', id: crypto.randomUUID() }),
  }
}

/** The footer's counters, from the statistics client where the page's address allows one. */
export const useUsageCounters: () => UsageCounters = statistics
  ? useStatisticsCounters.bind(null, statistics)
  : useRouteCounters
