import { buffer } from 'node:stream/consumers'
import { fromBufferPromise } from 'yauzl'

/** An archive as a reader that is not ours finds it. */
export async function unzip(bytes: Uint8Array) {
  const archive = await fromBufferPromise(Buffer.from(bytes))
  const files = []
  for await (const entry of archive.eachEntry()) {
    const bytes = await buffer(await archive.openReadStreamPromise(entry))
    files.push({ name: entry.fileName, crc32: entry.crc32, date: entry.getLastModDate(), bytes })
  }
  return files
}
