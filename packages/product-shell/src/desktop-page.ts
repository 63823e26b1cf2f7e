declare global {
  /** Set only by the window stand-in, whose browser refuses the program's own scheme. */
  var marloxDesktopOrigin: string | undefined
}

/** The origin of every page in the program's window. */
export function desktopOrigin(): string {
  return globalThis.marloxDesktopOrigin ?? 'marlox://app'
}

/** Whether an address, by default that of this page or worker, belongs to the program's window. */
export function isDesktopPage(address: string = globalThis.location.href): boolean {
  const page = URL.parse(address)
  const own = new URL(desktopOrigin())
  return page?.protocol === own.protocol && page.host === own.host
}
