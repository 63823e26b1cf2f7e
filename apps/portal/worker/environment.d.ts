// Only the web site's host has this module. Files named `route.web.ts` are routes there, and nothing to Next.
declare module 'cloudflare:workers' {
  import type { CloudBindings } from '@marlox/cloud-library'

  export const env: CloudBindings & {
    /** The public key (PEM) of the site's sign-in. */
    SIGN_IN_KEY?: string
    /** The origin of the settlement API. */
    SETTLEMENT_API?: string
  }
}
