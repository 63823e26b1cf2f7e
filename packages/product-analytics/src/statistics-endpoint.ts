/*
 * Resolves a collector address against the page and accepts it by scheme and host, giving null for
 * anything it can't parse or doesn't permit.
 */
import { isDesktopPage } from '@marlox/product-shell/desktop-page'

/** The collector address that a page may use, or null when it must not send at all. */
export function statisticsEndpoint(endpoint: string | undefined, page: string): string | null {
  const collector = endpoint ? URL.parse(endpoint, page) : null
  const origin = URL.parse(page)
  if (!collector || !origin || collector.username || collector.password || /[?#]/.test(collector.href)) {
    return null
  }
  if (isDesktopPage(page) && isDesktopPage(collector.href) && collector.pathname === '/stat') {
    return collector.href
  }
  const isEncrypted = collector.protocol === 'https:'
  if (!isEncrypted && collector.protocol !== 'http:') return null
  // Only a loopback page may use a loopback collector, and there plain HTTP will do; any other
  // collector needs HTTPS.
  if (isLoopback(collector) ? !isLoopback(origin) : !isEncrypted) return null
  return collector.href.replace(/\/$/, '')
}

function isLoopback({ hostname }: URL): boolean {
  return ['localhost', '127.0.0.1', '[::1]'].includes(hostname)
}
