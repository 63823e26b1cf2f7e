// Builds the search index beside a running server, which it tells of its progress.
import { parentPort, workerData } from 'node:worker_threads'
import { buildSearchIndex } from '../search/build-search-index.ts'

const { database, index } = workerData as { database: string; index: string }
const stop = new AbortController()
parentPort?.on('message', message => {
  if (message === 'stop') stop.abort()
})

try {
  const onProgress = (progress: unknown) => parentPort?.postMessage(progress)
  parentPort?.postMessage(await buildSearchIndex(database, index, { signal: stop.signal, onProgress }))
} finally {
  parentPort?.close()
}
