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
  transpilePackages: ['@marlox/pdf', '@marlox/product-shell', '@marlox/product-analytics', '@marlox/ui'],
  images: { unoptimized: true },
  // The server sends pictures as they are and sets no fonts: it needs no image packages and no font measures.
  outputFileTracingExcludes: {
    'next-server': [
      '../../node_modules/{sharp,@img,detect-libc,semver}/**/*',
      '../../node_modules/next/dist/server/capsize-font-metrics.json',
    ],
  },
  // By them the release tree's build knows whose licences go with the pages; it leaves the maps themselves behind.
  productionBrowserSourceMaps: true,
  poweredByHeader: false,
  // The first page is there sooner when the server does not load all others before it.
  experimental: { agentUpgrade: false, preloadEntriesOnStart: false },
  // The compiler of this project is the native one, which Next can't load: `tsc -p` checks the types instead.
  typescript: { ignoreBuildErrors: true },
}

export default config
