/** The pieces of the body; nothing as soon as they exceed the limit, and the rest is then left unread. */
export async function bodyWithin(
  { body }: Request,
  limitBytes: number,
): Promise<Uint8Array<ArrayBuffer>[] | undefined> {
  const pieces: Uint8Array<ArrayBuffer>[] = []
  let size = 0
  for await (const piece of body?.values({ preventCancel: true }) ?? []) {
    size += piece.length
    if (size > limitBytes) return undefined
    pieces.push(piece)
  }
  return pieces
}

export async function parseJson(pieces: BlobPart[]): Promise<unknown> {
  return JSON.parse(await new Blob(pieces).text())
}

/** Reads the rest and keeps none of it: a client that is still sending would see a reset in place of the answer. */
export async function drainBody({ body }: Request): Promise<void> {
  // A client that has gone needs no answer.
  if (body && !body.locked) await body.pipeTo(new WritableStream()).catch(() => {})
}
