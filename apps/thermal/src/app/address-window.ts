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
