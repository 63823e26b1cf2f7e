// The process that builds the search index. The lockdown comes first, before anything else can run.
import './services/node-network.ts'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { endWithFailure, onHostMessage, postToHost } from './services/service-host.ts'

interface BuildModule {
  buildSearchIndex(
    database: string,
    index: string,
    options: { signal: AbortSignal; onProgress(progress: unknown): void },
  ): Promise<unknown>
}

/**
 * Arguments after the script's own path, taken by position: the site folder, then the database,
 * then the index.
 */
const [site, database, index] = process.argv.slice(2) as [string, string, string]
const stop = new AbortController()
// A stop only aborts the signal handed to the build; it does not end the process by itself.
onHostMessage(message => {
  if (message === 'stop') stop.abort()
})

try {
  // import() takes a URL, and a Windows path such as C:\site would be read as one with the scheme
  // "c:".
  const build: BuildModule = await import(pathToFileURL(join(site, 'api/build-search-index.js')).href)
  let posted: Promise<void> | undefined
  await build.buildSearchIndex(database, index, {
    signal: stop.signal,
    onProgress(progress) {
      posted = postToHost(progress)
    },
  })
  await posted
  process.exit(0)
} catch (error) {
  endWithFailure(error)
}
