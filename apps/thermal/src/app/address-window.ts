import { isDesktopPage } from '@marlox/product-shell/desktop-page'
import { portalAddress } from '@marlox/product-shell/public-addresses'

const PORTAL_PATH = '/calculators/heat-loss'

/** The window whose address holds the link to the calculation: the portal's page when that frames this one. */
export function addressWindow(): Window {
  try {
    return window.parent !== window && window.parent.location.pathname === PORTAL_PATH
      ? window.parent
      : window
  } catch {
    // The page around this one is of another origin.
    return window
  }
}

/** The address to give to others: one of the program's window opens nowhere else. */
export function publicAddress(address: string): string {
  const portal = portalAddress()
  if (!isDesktopPage(address) || isDesktopPage(portal)) return address
  const { pathname, search, hash } = new URL(address)
  return new URL(`${pathname}${search}${hash}`, portal).href
}

const OLDER_ADDRESS_KEY = 'quenvar-thermal-older-address'

/**
 * The link is written a moment after an edit, and not at all while the climate service is down. So the tab remembers
 * which address its draft has outgrown, or a reload would bring the old construction back.
 */
export function noteAddressOutgrown(): void {
  try {
    sessionStorage.setItem(OLDER_ADDRESS_KEY, addressWindow().location.search)
  } catch {
    // Without storage there is no draft to prefer either.
  }
}

/** Lets the address speak for the draft again once it says the same. */
export function noteAddressWritten(): void {
  if (readOlderAddress() === addressWindow().location.search) sessionStorage.removeItem(OLDER_ADDRESS_KEY)
}

/** Whether the page was loaded again at an address that is older than its draft. */
export function isAddressOutgrown(): boolean {
  const { performance, location } = addressWindow()
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  return visit?.type !== 'navigate' && readOlderAddress() === location.search
}

function readOlderAddress(): string | null {
  try {
    return sessionStorage.getItem(OLDER_ADDRESS_KEY)
  } catch {
    return null
  }
}
