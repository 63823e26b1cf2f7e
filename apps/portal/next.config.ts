import { join } from 'node:path'
import type { NextConfig } from 'next'

process.env.NEXT_TELEMETRY_DISABLED = '1'

/**
 * `next build` leaves the page server in `dist/standalone`, with this folder's place in the project and the packages
 * that it needs. In the release tree `site/portal/` holds both side by side, and with them `dist/static` and `public`.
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
