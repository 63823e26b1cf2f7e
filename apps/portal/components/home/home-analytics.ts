/*
 * Calls analyticsFor once, at module load, so that importers share one result.
 */
import { analyticsFor } from '@marlox/product-analytics'

export const homeAnalytics = analyticsFor({ product: 'home', endpoint: '/stat' })
