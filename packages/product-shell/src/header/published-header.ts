/**
 * Prepends a product navigation element to the page's `header.topbar`, at once or, where that
 * header is still to come, as soon as a DOM change brings it; the wait ends after 30 seconds.
 */
const WATCH_MS = 30_000

/** Puts the product navigation into the header of a page published with a header of its own. */
export function upgradePublishedHeader(product: string): void {
  if (upgrade(product)) return
  const watcher = new MutationObserver(() => {
    if (upgrade(product)) watcher.disconnect()
  })
  watcher.observe(document, { childList: true, subtree: true })
  setTimeout(() => watcher.disconnect(), WATCH_MS)
}

function upgrade(product: string): boolean {
  const header = document.querySelector('header.topbar')
  if (!header) return false
  // A navigation already there counts as done, so a repeated call adds neither a second element
  // nor a second listener.
  if (header.querySelector('marlox-product-navigation')) return true
  for (const child of header.children) {
    if (child.matches('.brand, .brand-trigger, .product-name'))
      child.classList.add('marlox-legacy-navigation')
  }
  const navigation = document.createElement('marlox-product-navigation')
  const followLanguage = () => navigation.setAttribute('language', pageLanguage())
  navigation.setAttribute('product', product)
  followLanguage()
  header.prepend(navigation)
  // `change` bubbles, so a language selector inside the header reaches this listener.
  header.addEventListener('change', followLanguage)
  return true
}

function pageLanguage(): string {
  const selector = document.querySelector<HTMLSelectElement>('.language-select')
  return selector?.value || new URLSearchParams(location.search).get('lang') || 'ru'
}
