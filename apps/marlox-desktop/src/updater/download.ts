import type { Gateway } from '../host/gateway.ts'

export interface Line {
  gateway: Gateway
  /** Whether the user still permits downloads. */
  permitted(): boolean
}

interface Limits {
  bytes: number
  tooLarge: string
  refused: string
}

/** What an address holds, piece by piece, up to the size that it may have. */
export async function* download(url: string, line: Line, limits: Limits): AsyncGenerator<Uint8Array> {
  const response = await line.gateway(url, { method: 'GET' })
  if (!response.ok) {
    await response.body?.cancel()
    throw new Error(limits.refused)
  }
  let size = 0
  for await (const piece of response.body ?? []) {
    if (!line.permitted()) throw new Error('Access disabled')
    size += piece.length
    if (size > limits.bytes) throw new Error(limits.tooLarge)
    yield piece
  }
}
