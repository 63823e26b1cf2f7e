// Builds the web site and serves it on loopback; `npm run web build` only builds it.
import { buildWebSite } from './build/web-site.ts'
import { run } from './project.ts'

await buildWebSite()
if (process.argv[2] !== 'build') await run(process.execPath, ['web/serve.ts'])
