import { once } from 'node:events'
import { rmSync } from 'node:fs'
import { connect, createServer, type Server } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { sha256 } from '../core.ts'

/**
 * Takes the lock of the one running program over a data folder, until it is closed; `onSecond` hears of every further
 * start. There is none when another program holds it.
 */
export async function lockInstance(folder: string, onSecond: () => void): Promise<Server | undefined> {
  const name = `marlox-${sha256(folder).slice(0, 16)}`
  const file = join(tmpdir(), `${name}.sock`)
  // Windows and Linux have addresses that go with their process; elsewhere a killed program leaves its file behind.
  const address = { win32: `\\\\.\\pipe\\${name}`, linux: `\0${name}` }[process.platform as string] ?? file
  if (await isHeld(address)) return
  if (address === file) rmSync(file, { force: true })
  const server = createServer(socket => {
    socket.destroy()
    onSecond()
  })
  try {
    await once(server.listen(address).unref(), 'listening')
    return server
  } catch (error) {
    // Another program, started at the same moment, was faster.
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error
  }
}

async function isHeld(address: string): Promise<boolean> {
  const socket = connect(address)
  try {
    await once(socket, 'connect')
    return true
  } catch {
    return false
  } finally {
    socket.destroy()
  }
}
