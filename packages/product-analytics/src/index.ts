export { type AnalyticsOptions, analyticsFor, type ProductAnalytics } from './product-analytics.ts'
export type { PublicCounters, StatisticsProduct } from './wire.ts'
