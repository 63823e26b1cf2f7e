import { cloudBucket } from '../bindings.ts'
import { CloudProjectError } from '../cloud-project-error.ts'
import { jsonAnswer } from '../http/json-answer.ts'
import { bodyWithin } from '../http/request-body.ts'
import { underlayObjectKey } from '../object-keys.ts'
import { requireCloudLibrary } from '../users.ts'
import { signedInRoute } from './signed-in-route.ts'

/** The host's stream that tells its length beforehand, and fails when it turns out to be another. */
declare const FixedLengthStream: new (length: number) => TransformStream<Uint8Array, Uint8Array>

interface UnderlayPath {
  projectId: string
  underlayId: string
}

const FAILURE = 'Не удалось обработать подложку.'
const MAX_UNDERLAY_BYTES = 80 * 1024 * 1024

export const answerUnderlayUpload = signedInRoute<UnderlayPath>(
  FAILURE,
  async ({ request, user, bindings, path: { projectId, underlayId } }) => {
    await requireCloudLibrary(bindings, user)
    const [contentType = ''] = (request.headers.get('content-type') ?? '').split(';')
    if (!contentType.startsWith('image/'))
      throw new CloudProjectError(422, 'Подложка должна быть изображением.')
    const key = underlayObjectKey(user.userId, projectId, underlayId)
    await cloudBucket(bindings).put(key, await imageStream(request), {
      httpMetadata: { contentType },
      customMetadata: { ownerId: user.userId, projectId, underlayId },
    })
    return jsonAnswer({ assetId: underlayId }, 201)
  },
)

export const answerUnderlayDownload = signedInRoute<UnderlayPath>(
  FAILURE,
  async ({ user, bindings, path }) => {
    const object = await cloudBucket(bindings).get(
      underlayObjectKey(user.userId, path.projectId, path.underlayId),
    )
    if (!object) throw new CloudProjectError(404, 'Подложка не найдена.')
    return new Response(object.body, {
      headers: {
        'content-type': object.httpMetadata?.contentType ?? 'application/octet-stream',
        'cache-control': 'private, max-age=300',
        // An SVG may hold scripts, which would run as the site's own.
        'x-content-type-options': 'nosniff',
        'content-security-policy': 'sandbox',
      },
    })
  },
)

/** The worker has 128 MB in all: an image of a known length only passes through, any other is held once. */
async function imageStream(request: Request): Promise<ReadableStream> {
  const declared = request.headers.get('content-length')
  if (request.body && declared !== null) return sized(request.body, Number(declared))
  const pieces = await bodyWithin(request, MAX_UNDERLAY_BYTES)
  if (!pieces) throw underlayTooLarge()
  const size = pieces.reduce((sum, piece) => sum + piece.length, 0)
  const held = new ReadableStream({
    pull(controller) {
      if (pieces.length > 0) controller.enqueue(pieces.shift())
      else controller.close()
    },
  })
  return sized(held, size)
}

function sized(image: ReadableStream, size: number): ReadableStream {
  if (size === 0) throw new CloudProjectError(422, 'Файл подложки пуст.')
  if (size > MAX_UNDERLAY_BYTES) throw underlayTooLarge()
  return image.pipeThrough(new FixedLengthStream(size))
}

function underlayTooLarge(): CloudProjectError {
  return new CloudProjectError(413, 'Размер подложки превышает 80 МБ.')
}
