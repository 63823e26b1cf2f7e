import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { rmSync } from 'node:fs'
import { connect, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/**
 * Takes the lock of the one running program over a data folder; `onSecond` hears of every further start.
 * False when another program holds the lock.
 */
export async function lockInstance(folder: string, onSecond: () => void): Promise<boolean> {
  const name = `marlox-${createHash('sha256').update(folder).digest('hex').slice(0, 16)}`
  const path = process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.sock`)
  if (await isHeld(path)) return false
  rmSync(path, { force: true })
  const server = createServer(socket => {
    socket.destroy()
    onSecond()
  })
  server.listen(path).unref()
  await once(server, 'listening')
  process.on('exit', () => rmSync(path, { force: true }))
  return true
}

async function isHeld(path: string): Promise<boolean> {
  const socket = connect(path)
  try {
    await once(socket, 'connect')
    return true
  } catch {
    return false
  } finally {
    socket.destroy()
  }
}
