import {
  normalizeProjectDocument,
  normalizeSystems,
  type ProjectFile,
  repairProject,
} from '@marlox/ventilation-core'
import { Dexie, type Table } from 'dexie'
import { type DatedProject, dropPartingCopy, readPartingCopy } from './parting-copy.ts'

const DRAFT_ID = 'local-draft'

interface DraftRecord extends DatedProject {
  id: string
}

const database = new Dexie('luftaro-v1')
database.version(1).stores({ drafts: 'id, updatedAt' })
const drafts: Table<DraftRecord, string> = database.table('drafts')

/** The project as it was last edited in this browser. */
export class DraftStore {
  /** Until then the record may be somebody's only copy of a project that this release can't show. */
  #replaceable = false

  /** Nothing when there is no draft, or when it can't be read. */
  async loadLocalDraft(): Promise<ProjectFile | undefined> {
    try {
      const record = await drafts.get(DRAFT_ID)
      const loaded = record && repairProject(record.project)
      this.#replaceable = true
      const mended = readPartingCopy(record) ?? (loaded?.removedCount ? loaded.project : undefined)
      // The draft is good whether or not its mending can be stored.
      if (mended) await this.saveLocalDraft(mended).then(dropPartingCopy, () => {})
      else dropPartingCopy()
      return mended ?? loaded?.project
    } catch {
      return undefined
    }
  }

  async saveLocalDraft(project: ProjectFile): Promise<void> {
    // What could not be read back must not replace a good draft.
    repairProject(project)
    const record = {
      id: DRAFT_ID,
      project: normalizeSystems(normalizeProjectDocument(project)),
      updatedAt: new Date().toISOString(),
    }
    await database.transaction('rw', drafts, async transaction => {
      if (!this.#replaceable) await setUnreadDraftAside()
      const written = drafts.put(record)
      // A page that is being left is gone before the transaction would end by itself.
      transaction.idbtrans.commit()
      await written
    })
    this.#replaceable = true
  }
}

async function setUnreadDraftAside(): Promise<void> {
  const unread = await drafts.get(DRAFT_ID)
  if (unread) await drafts.put({ ...unread, id: `unread-draft-${new Date().toISOString()}` })
}
