import { analyticsFor } from '@marlox/product-analytics'

/** The page's statistics, where it may keep any. */
export const statistics = analyticsFor({ product: 'heat-loss', endpoint: '/stat' })

/** Counts an edit of the layers by the user. */
export function recordLayerAction(): void {
  statistics?.layerSelected()
}
