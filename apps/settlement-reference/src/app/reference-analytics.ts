import { analyticsFor } from '@marlox/product-analytics'

export const referenceAnalytics = analyticsFor({ product: 'settlement-reference', endpoint: '/stat' })
