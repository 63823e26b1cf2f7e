import { desktopOrigin, isDesktopPage } from './desktop-page.ts'
import { portalAddress } from './public-addresses.ts'

/** Address of a portal page. The program's own pages stay within the program, all others on the web. */
export function portalLink(path: string, language: string, base?: string): string {
  const link = new URL(path, portalBase(base))
  if (!/^https?:$/.test(link.protocol) && !isDesktopPage(link.href)) throw new Error('Invalid portal URL')
  link.searchParams.set('lang', language)
  return link.href
}

function portalBase(base?: string): string {
  if (isDesktopPage()) return desktopOrigin()
  return base && !isDesktopPage(base) ? base : portalAddress()
}
