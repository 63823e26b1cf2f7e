import { join } from 'node:path'
import type { NextConfig } from 'next'

process.env.NEXT_TELEMETRY_DISABLED = '1'

/**
 * `next build` leaves the page server in `dist/`. The release tree takes its folder `site/portal/` from three
 * places, with P the path of this folder inside the project:
 *
 * - `dist/standalone/` whole: the server's modules and, in P, `server.js` with its own `dist/`
 * - `dist/static/` as `P/dist/static/`
 * - `public/` as `P/public/`
 */
const config: NextConfig = {
  distDir: 'dist',
  output: 'standalone',
  outputFileTracingRoot: join(import.meta.dirname, '../..'),
  turbopack: { root: join(import.meta.dirname, '../..') },
  transpilePackages: ['@marlox/product-shell', '@marlox/product-analytics', '@marlox/ui'],
  images: { unoptimized: true },
  poweredByHeader: false,
  experimental: { agentUpgrade: false },
  // The compiler of this project is the native one, which Next can't load: `tsc -p` checks the types instead.
  typescript: { ignoreBuildErrors: true },
}

export default config
