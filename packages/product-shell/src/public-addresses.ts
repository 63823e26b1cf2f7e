/**
 * The maker's public addresses, settings of the build:
 * `VITE_PORTAL_HOST` and `VITE_SECOND_BRAND_HOST` name the two web sites, `VITE_SUPPORT_ADDRESS` the channel.
 */
const settings: Record<string, string | undefined> = import.meta.env ?? {}

const portalHost = settings.VITE_PORTAL_HOST

/** Hosts of the public web site. */
export const PUBLIC_HOSTS = [portalHost, settings.VITE_SECOND_BRAND_HOST].filter(host => host)

/** The maker's channel for news and support in the messenger. */
export const supportAddress = settings.VITE_SUPPORT_ADDRESS || 'https://support.marlox.example/'

/** The public portal; without a setting the site that serves the page. */
export function portalAddress(): string {
  return portalHost ? `https://${portalHost}/` : new URL('/', globalThis.location.href).href
}
