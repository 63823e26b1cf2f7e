/** The settings of a build; README.md describes them. */
const environment = process.env

export const portalHost = environment.MARLOX_PORTAL_HOST ?? ''
export const releaseKey = environment.MARLOX_RELEASE_KEY

/** The settings that pages know. */
export const pageSettings = {
  VITE_PORTAL_HOST: portalHost,
  VITE_SECOND_BRAND_HOST: environment.MARLOX_SECOND_BRAND_HOST ?? '',
  VITE_SUPPORT_ADDRESS: environment.MARLOX_SUPPORT_ADDRESS ?? '',
  VITE_SIGN_IN_BASE: environment.VITE_SIGN_IN_BASE ?? '',
  VITE_FONT_SERVICE: environment.VITE_FONT_SERVICE ?? '',
}

/** Settings as the pages read them, whatever environment files lie about. */
export const pageDefinitions = Object.fromEntries(
  Object.entries(pageSettings).map(([name, value]) => [`import.meta.env.${name}`, JSON.stringify(value)]),
)
