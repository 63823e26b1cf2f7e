import type { ProjectFile, Underlay } from '@marlox/ventilation-core'
import { readAsDataUrl } from './data-url.ts'

interface CloudSaveRequest {
  project: ProjectFile
  /** The library refuses the save when it holds a newer version than this. */
  baseVersion?: number
}

type CloudSaveReply = { version?: number; error?: string } | null
type UnderlayUploadReply = { assetId?: string; error?: string } | null

/** Stores the project as a new version, its pictures first. Answers the version. */
export async function saveToCloud(project: ProjectFile, baseVersion?: number): Promise<number | 'sign-in'> {
  const underlays: Underlay[] = []
  for (const underlay of project.underlays) underlays.push(await uploaded(project.id, underlay))
  const request: CloudSaveRequest = { project: { ...project, underlays }, baseVersion }
  const response = await fetch('/api/projects', {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(request),
  })
  if (response.status === 401) return 'sign-in'
  const reply: CloudSaveReply = await response.json()
  if (response.ok && typeof reply?.version === 'number') return reply.version
  throw new Error(reply?.error || 'Не удалось сохранить облачную версию')
}

/** The underlay with a reference in place of its picture. */
async function uploaded(projectId: string, { dataUrl, ...underlay }: Underlay): Promise<Underlay> {
  if (!dataUrl) return underlay
  const address = underlayAddress(projectId, underlay.id)
  const picture = await (await fetch(dataUrl)).blob()
  const response = await fetch(address, {
    method: 'POST',
    headers: { 'content-type': underlay.mimeType || picture.type || 'image/png' },
    body: picture,
  })
  const reply: UnderlayUploadReply = await response.json()
  if (response.ok && reply?.assetId) return { ...underlay, cloudAssetId: reply.assetId }
  throw new Error(reply?.error || `Не удалось загрузить подложку «${underlay.name}»`)
}

/** The document with the pictures of which it held only references. Fails without a list of underlays. */
export async function withCloudUnderlays(document: Pick<ProjectFile, 'id' | 'underlays'>): Promise<unknown> {
  const underlays = document.underlays.map(async underlay => {
    if (!underlay.cloudAssetId || underlay.dataUrl) return underlay
    const response = await fetch(underlayAddress(document.id, underlay.cloudAssetId))
    if (!response.ok) throw new Error(`The library answered ${response.status} for an underlay`)
    const bytes = await response.blob()
    // The library may have no media type for what it holds.
    const picture = bytes.type.startsWith('image/') ? bytes : new Blob([bytes], { type: underlay.mimeType })
    return { ...underlay, dataUrl: await readAsDataUrl(picture) }
  })
  return { ...document, underlays: await Promise.all(underlays) }
}

function underlayAddress(projectId: string, underlayId: string): string {
  return `/api/projects/${pathSegment(projectId)}/underlays/${pathSegment(underlayId)}`
}

/** An id comes from a file, and must not lead the signed-in request to another route. */
function pathSegment(id: string): string {
  const segment = encodeURIComponent(id)
  if (/^\.{0,2}$/.test(segment)) throw new Error('Недопустимый идентификатор проекта или подложки')
  return segment
}
