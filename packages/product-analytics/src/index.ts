export { analyticsFor, type ProductAnalytics } from './product-analytics.ts'
export { UsageCounters } from './usage-counters.tsx'
export { useCounters } from './use-counters.ts'
