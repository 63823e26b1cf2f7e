// The portal as a serverless worker: the same pages as on the desktop, and the routes named `route.web.ts`.
import { join } from 'node:path'
import { cloudflare } from '@cloudflare/vite-plugin'
import vinext from 'vinext'
import { defineConfig } from 'vite'
import { bundledNotices } from '../tools/build/notices.ts'
import { pageDefinitions } from '../tools/build/settings.ts'
import { projectRoot } from '../tools/project.ts'

const portal = join(projectRoot, 'apps/portal')
const output = join(projectRoot, 'dist/web')

export default defineConfig({
  // The plug-ins warn by the dozen of how they split their own modules.
  logLevel: 'error',
  publicDir: join(portal, 'public'),
  define: pageDefinitions,
  build: { outDir: output },
  plugins: [
    vinext({
      appDir: portal,
      nextConfig: {
        pageExtensions: ['web.ts', 'tsx', 'ts'],
        // The title stands in the head for every visitor, and is not sent after the page.
        htmlLimitedBots: /.*/,
        images: { unoptimized: true },
      },
      rscOutDir: join(output, 'server'),
      ssrOutDir: join(output, 'server/ssr'),
      clientOutDir: join(output, 'client'),
    }),
    cloudflare({ viteEnvironment: { name: 'rsc', childEnvironments: ['ssr'] } }),
    bundledNotices(),
  ],
})
