import { SupportLink } from '../support-link.ts'
import { ProductNavigation } from './product-navigation.ts'
import { upgradePublishedHeader } from './published-header.ts'

export { getProducts, labelFor, loadProducts, subscribeProducts } from '../catalogue.ts'
export { ProductNavigation, upgradePublishedHeader }

// Several tools and the site may each bring this code to one page: the first serves all.
const registry = globalThis.customElements
if (registry && !registry.get('marlox-support-link')) registry.define('marlox-support-link', SupportLink)
if (registry && !registry.get('marlox-product-navigation')) {
  registry.define('marlox-product-navigation', ProductNavigation)
}

const product = globalThis.document?.querySelector<HTMLScriptElement>('script[data-marlox-product]')?.dataset
  .marloxProduct
if (product) upgradePublishedHeader(product)
