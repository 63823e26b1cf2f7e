import { normalizeProjectDocument, normalizeSystems, repairProject } from '@marlox/ventilation-core'
import { Dexie, type Table } from 'dexie'
import { type DatedDraft, type Draft, dropPartingCopy, readPartingCopy } from './parting-copy.ts'

const DRAFT_ID = 'local-draft'

interface DraftRecord extends DatedDraft {
  id: string
}

const database = new Dexie('luftaro-v1')
database.version(1).stores({ drafts: 'id, updatedAt' })
const drafts: Table<DraftRecord, string> = database.table('drafts')

/**
 * The project as it was last edited in this browser. All tabs share the one record, so what is known of its project
 * stands in it.
 */
export class DraftStore {
  /** Until then the record may be somebody's only copy of a project that this release can't show. */
  #replaceable = false
  /** The record that this tab has read or written last. */
  #ownUpdatedAt?: string

  /** Nothing when there is no draft, or when it can't be read. */
  async loadLocalDraft(): Promise<Draft | undefined> {
    try {
      const record = await drafts.get(DRAFT_ID)
      this.#ownUpdatedAt = record?.updatedAt
      const loaded = record && repairProject(record.project)
      this.#replaceable = true
      const stored = loaded && { project: loaded.project, filed: record.filed }
      const mended = readPartingCopy(record) ?? (loaded?.removedCount ? stored : undefined)
      // The draft is good whether or not its mending can be stored.
      if (mended) await this.saveLocalDraft(mended).then(dropPartingCopy, () => {})
      else dropPartingCopy()
      return mended ?? stored
    } catch {
      return undefined
    }
  }

  async saveLocalDraft({ project, filed }: Draft): Promise<void> {
    // What could not be read back must not replace a good draft.
    repairProject(project)
    const record = {
      id: DRAFT_ID,
      project: normalizeSystems(normalizeProjectDocument(project)),
      filed,
      updatedAt: new Date().toISOString(),
    }
    this.#ownUpdatedAt = record.updatedAt
    await database.transaction('rw', drafts, async transaction => {
      if (!this.#replaceable) await setUnreadDraftAside()
      const written = drafts.put(record)
      // A page that is being left is gone before the transaction would end by itself.
      transaction.idbtrans.commit()
      await written
    })
    this.#replaceable = true
  }

  /** Notes that all of the project is in a file or in the library, unless another tab has put its own there. */
  async noteFiled(): Promise<void> {
    const own = drafts.where('id').equals(DRAFT_ID)
    await own.and(({ updatedAt }) => updatedAt === this.#ownUpdatedAt).modify({ filed: true })
  }

  /** The name of another tab's project that is nowhere but in the draft. */
  async foreignUnfiledName(): Promise<string | undefined> {
    const record = await drafts.get(DRAFT_ID).catch(() => undefined)
    return record && !record.filed && record.updatedAt !== this.#ownUpdatedAt
      ? record.project.name
      : undefined
  }
}

async function setUnreadDraftAside(): Promise<void> {
  const unread = await drafts.get(DRAFT_ID)
  if (unread) await drafts.put({ ...unread, id: `unread-draft-${new Date().toISOString()}` })
}
