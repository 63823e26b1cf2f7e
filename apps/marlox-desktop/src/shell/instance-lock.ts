import { once } from 'node:events'
import { rmSync } from 'node:fs'
import { connect, createServer, type Server } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { sha256 } from '../core.ts'

/** The longest that a call waits until it has been heard. */
const HEARING = 1_000

/**
 * Takes the lock of the one running program over a folder, until it is closed; `onCall` hears of every further start,
 * and what others say to its holder. There is none when another program holds it.
 */
export async function lockInstance(
  folder: string,
  onCall: (word: string) => void,
): Promise<Server | undefined> {
  if (await callHolder(folder)) return
  const address = addressOf(folder)
  if (address.startsWith(tmpdir())) rmSync(address, { force: true })
  const server = createServer(socket => {
    text(socket).then(onCall, () => onCall(''))
  })
  try {
    await once(server.listen(address).unref(), 'listening')
    return server
  } catch (error) {
    // Another program, started at the same moment, was faster.
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error
  }
}

/** Says a word to whoever holds the lock over a folder; false when nobody does. */
export async function callHolder(folder: string, word = ''): Promise<boolean> {
  const socket = connect(addressOf(folder))
  try {
    await once(socket, 'connect')
  } catch {
    return false
  }
  const heard = once(socket.resume(), 'close', { signal: AbortSignal.timeout(HEARING) })
  socket.end(word)
  await heard.catch(() => {})
  socket.destroy()
  return true
}

/** Windows and Linux have addresses that go with their process; elsewhere a killed program leaves its file behind. */
function addressOf(folder: string): string {
  const name = `marlox-${sha256(folder).slice(0, 16)}`
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`
  return process.platform === 'linux' ? `\0${name}` : join(tmpdir(), `${name}.sock`)
}
