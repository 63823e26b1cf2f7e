import { isDesktopPage } from '@marlox/product-shell/desktop-page'
import { portalAddress } from '@marlox/product-shell/public-addresses'

const portalPath = '/calculators/heat-loss'

/** The window whose address holds the link to the calculation: the portal's page when that frames this one. */
export function addressWindow(): Window {
  try {
    return window.parent !== window && window.parent.location.pathname === portalPath ? window.parent : window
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

const behindKey = 'quenvar-thermal-address-behind'

/**
 * The link is written a moment after an edit, and not at all while the climate service is down. Until then this tab
 * remembers that its address is older than the draft, or a reload would bring the old construction back.
 */
export function noteAddressBehind(): void {
  tellSession(storage => storage.setItem(behindKey, addressWindow().location.search))
}

export function noteAddressWritten(): void {
  tellSession(storage => storage.removeItem(behindKey))
}

export function isAddressBehind(): boolean {
  return tellSession(storage => storage.getItem(behindKey)) === addressWindow().location.search
}

function tellSession<Answer>(ask: (storage: Storage) => Answer): Answer | undefined {
  try {
    return ask(sessionStorage)
  } catch {
    // Without storage there is no draft to prefer either.
    return undefined
  }
}
