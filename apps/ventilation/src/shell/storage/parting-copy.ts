import { readStored, removeStored, writeStored } from '@marlox/ui'
import { type ProjectFile, repairProject } from '@marlox/ventilation-core'

const KEY = 'luftaro.parting-draft.v1'

export interface Draft {
  project: ProjectFile
  /** All of it is in a file or in the library, too. Nobody knows that of a draft from before this note. */
  filed?: boolean
}

export interface DatedDraft extends Draft {
  updatedAt: string
}

/** The plans' pictures are stored by themselves. */
export function withoutPictures(project: ProjectFile): ProjectFile {
  return { ...project, underlays: project.underlays.map(plan => ({ ...plan, dataUrl: undefined })) }
}

/** The browser may drop a database write of a page that is being left, but not one to the page's storage. */
export function writePartingCopy({ project, filed }: Draft): void {
  const copy: DatedDraft = { project: withoutPictures(project), filed, updatedAt: new Date().toISOString() }
  writeStored(KEY, JSON.stringify(copy))
}

/** The copy, if it is newer than the draft, with the pictures that an older draft still holds itself. */
export function readPartingCopy(draft: DatedDraft | null | undefined): Draft | undefined {
  const text = readStored(KEY)
  if (!text) return undefined
  try {
    const { project, filed, updatedAt }: DatedDraft = JSON.parse(text)
    if (draft && draft.updatedAt >= updatedAt) return undefined
    const pictures = new Map(draft?.project.underlays.map(({ id, dataUrl }) => [id, dataUrl]))
    const underlays = project.underlays.map(underlay => ({ ...underlay, dataUrl: pictures.get(underlay.id) }))
    return { project: repairProject({ ...project, underlays }).project, filed }
  } catch {
    return undefined
  }
}

export function dropPartingCopy(): void {
  removeStored(KEY)
}
