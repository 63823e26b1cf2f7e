import { normalizeProjectDocument, normalizeSystems, repairProject } from '@marlox/ventilation-core'
import { Dexie, type Table } from 'dexie'
import {
  type DatedDraft,
  type Draft,
  dropPartingCopy,
  readPartingCopy,
  withoutPictures,
} from './parting-copy.ts'
import { type PlanPicture, PlanPictures } from './plan-pictures.ts'

const DRAFT_ID = 'local-draft'
const OPEN_STUDIO = 'luftaro.open-studio'

interface DraftRecord extends DatedDraft {
  id: string
}

interface RestoredDraft extends Draft {
  /** The names of plans whose pictures can't be had, and which are gone with them. */
  lostPlans: string[]
}

// What counts as saved must outlive a power cut.
const database = new Dexie('luftaro-v1', { chromeTransactionDurability: 'strict' })
database.version(2).stores({ drafts: 'id, updatedAt', pictures: '' })
const drafts: Table<DraftRecord, string> = database.table('drafts')
const pictures: Table<Blob, string> = database.table('pictures')

/**
 * The project as it was last edited in this browser. All tabs share the one record, so what is known of its project
 * stands in it.
 */
export class DraftStore {
  readonly pictures = new PlanPictures(pictures)
  /** Until then the record may be somebody's only copy of a project that this release can't show. */
  #replaceable = false
  /** The record that this tab has read or written last. */
  #ownUpdatedAt?: string
  /** The next one waits for it, however long its pictures take. */
  #lastWrite: Promise<unknown> = Promise.resolve()

  /** Nothing when there is no draft, or when it can't be read. */
  async loadLocalDraft(): Promise<RestoredDraft | undefined> {
    // As long as this page is there, an undo in it may bring back a plan that no draft has.
    void navigator.locks?.request(OPEN_STUDIO, { mode: 'shared' }, () => new Promise(() => {}))
    try {
      // Where the database can't be opened, the parting copy is all there is.
      const record = await drafts.get(DRAFT_ID).catch(() => null)
      this.#ownUpdatedAt = record?.updatedAt
      const loaded = record && repairProject(record.project)
      this.#replaceable = record !== null
      const copy = readPartingCopy(record)
      // A picture that the copy lacks is nowhere: the work that was done beside it still counts.
      const draft = await this.#withPictures(
        copy ?? (loaded ? { project: loaded.project, filed: record.filed } : undefined),
      )
      // The draft is good whether or not its mending can be stored.
      if (draft && (copy || loaded?.removedCount))
        await this.saveLocalDraft(draft).then(dropPartingCopy, () => {})
      else dropPartingCopy()
      // What stays only takes room.
      await removeUnneededPictures(draft).catch(() => {})
      return draft
    } catch {
      return undefined
    }
  }

  async #withPictures(draft: Draft | undefined): Promise<RestoredDraft | undefined> {
    if (!draft) return undefined
    const plans = await Promise.all(draft.project.underlays.map(plan => this.pictures.restored(plan)))
    const underlays = plans.filter(({ dataUrl }) => dataUrl)
    const lostPlans = plans.filter(({ dataUrl }) => !dataUrl).map(({ name }) => name)
    return { ...draft, project: { ...draft.project, underlays }, lostPlans }
  }

  /** Stores the pictures ahead of a draft: a page that is left has no time for them. */
  storePictures(plans: readonly PlanPicture[]): Promise<void> {
    return this.#inTurn(() => this.pictures.store(plans))
  }

  saveLocalDraft(draft: Draft): Promise<void> {
    return this.#inTurn(() => this.#write(draft))
  }

  #inTurn(write: () => Promise<void>): Promise<void> {
    const written = this.#lastWrite.then(write)
    this.#lastWrite = written.catch(() => {})
    return written
  }

  async #write({ project, filed }: Draft): Promise<void> {
    // What could not be read back must not replace a good draft.
    repairProject(project)
    // Where a picture finds no room, the work on it may.
    const [stored] = await Promise.allSettled([this.pictures.store(project.underlays)])
    const record = {
      id: DRAFT_ID,
      project: withoutPictures(normalizeSystems(normalizeProjectDocument(project))),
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
    if (stored.status === 'rejected') throw stored.reason
  }

  /** Notes that all of the project is in a file or in the library, unless another tab has put its own there. */
  async noteFiled(): Promise<void> {
    const own = drafts.where('id').equals(DRAFT_ID)
    await own.and(({ updatedAt }) => updatedAt === this.#ownUpdatedAt).modify({ filed: true })
  }

  /** The name of another tab's project that is nowhere but in the draft. */
  async foreignUnfiledName(): Promise<string | undefined> {
    // Until then the record is older than what this tab knows of it.
    await this.#lastWrite
    const record = await drafts.get(DRAFT_ID).catch(() => undefined)
    return record && !record.filed && record.updatedAt !== this.#ownUpdatedAt
      ? record.project.name
      : undefined
  }
}

/** Removes pictures that no draft names, unless an undo in another tab may bring back their plans. */
async function removeUnneededPictures(loaded: Draft | undefined): Promise<void> {
  const { held } = await navigator.locks.query()
  if (held!.filter(({ name }) => name === OPEN_STUDIO).length > 1) return
  await database.transaction('rw', drafts, pictures, async () => {
    const unneeded = new Set(await pictures.toCollection().primaryKeys())
    if (unneeded.size === 0) return
    const projects = [loaded, ...(await drafts.toArray())].map(draft => draft?.project)
    for (const { id } of projects.flatMap(project => project?.underlays ?? [])) unneeded.delete(id)
    await pictures.bulkDelete([...unneeded])
  })
}

async function setUnreadDraftAside(): Promise<void> {
  const unread = await drafts.get(DRAFT_ID)
  if (unread) await drafts.put({ ...unread, id: `unread-draft-${new Date().toISOString()}` })
}
