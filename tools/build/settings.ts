/**
 * The settings of a build, all optional, from its environment:
 * - `MARLOX_PORTAL_HOST`: the maker's portal; without it no update feed is shipped and nothing leaves the machine
 * - `MARLOX_SECOND_BRAND_HOST`, `MARLOX_SUPPORT_ADDRESS`: further public addresses that pages link to
 * - `MARLOX_RELEASE_KEY`: file with the public key (PEM) that releases are signed for
 */
const environment = process.env

export const portalHost = environment.MARLOX_PORTAL_HOST ?? ''
export const releaseKey = environment.MARLOX_RELEASE_KEY

/** The settings that pages know. */
export const pageSettings = {
  VITE_PORTAL_HOST: portalHost,
  VITE_SECOND_BRAND_HOST: environment.MARLOX_SECOND_BRAND_HOST ?? '',
  VITE_SUPPORT_ADDRESS: environment.MARLOX_SUPPORT_ADDRESS ?? '',
}
