import { useEffect, useState } from 'react'
import { missingValue } from './number-format.ts'

interface Counters {
  visits: number
  actions: number
}

/** What the footer needs of a tool's statistics client. */
export interface CounterSource {
  start(): unknown
  /** Calls the listener after each delivered batch of events; gives the function that ends it. */
  subscribe(listener: () => void): () => void
  counters(): Promise<Counters>
}

const refreshMs = 30_000

interface UsageCountersProps {
  /** None where the page keeps no statistics. */
  source: CounterSource | undefined
  /** What the two numbers count. */
  label: string
  /** A longer explanation for the tooltip. */
  explanation?: string
}

/** The visits and actions of a tool in its footer. */
export function UsageCounters({ source, label, explanation = label }: UsageCountersProps) {
  const counters = useCounters(source)
  const unavailable = 'Счётчики временно недоступны.'
  const show = (value: number | undefined) => value?.toLocaleString('ru-RU') ?? missingValue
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

function useCounters(source: CounterSource | undefined): Counters | undefined {
  const [counters, setCounters] = useState<Counters>()
  useEffect(() => {
    if (!source) return
    let shown = true
    const refresh = () =>
      source.counters().then(
        next => shown && setCounters(next),
        () => shown && setCounters(undefined),
      )
    source.start()
    void refresh()
    const unsubscribe = source.subscribe(refresh)
    const timer = setInterval(refresh, refreshMs)
    return () => {
      shown = false
      unsubscribe()
      clearInterval(timer)
    }
  }, [source])
  return counters
}
