export { analyticsFor, type ProductAnalytics } from './product-analytics.ts'
export { useCounters } from './use-counters.ts'
