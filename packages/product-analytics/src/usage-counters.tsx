import type { ProductAnalytics } from './product-analytics.ts'
import { useCounters } from './use-counters.ts'

interface UsageCountersProps {
  /** None where the page keeps no statistics. */
  source: ProductAnalytics | undefined
  /** What the two numbers count. */
  label: string
  /** A longer explanation for the tooltip. */
  explanation?: string
}

/** The visits and actions of a tool in its footer. */
export function UsageCounters({ source, label, explanation = label }: UsageCountersProps) {
  const counters = useCounters(source)
  const unavailable = 'Счётчики временно недоступны.'
  const show = (value: number | undefined) => value?.toLocaleString('ru-RU') ?? '—'
  return (
    <span>
      Marlox{' '}
      <span
        role="note"
        title={counters ? explanation : unavailable}
        aria-label={counters ? label : unavailable}
      >
        {show(counters?.visits)} / {show(counters?.actions)}
      </span>
    </span>
  )
}
