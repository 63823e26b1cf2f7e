import { analyticsFor } from '@marlox/product-analytics'

/** Absent where the page may keep no statistics. */
export const statistics = analyticsFor({ product: 'underfloor-heating', endpoint: '/stat' })
