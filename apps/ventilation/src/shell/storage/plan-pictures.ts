import type { Underlay } from '@marlox/ventilation-core'
import type { Table } from 'dexie'

export type PlanPicture = Pick<Underlay, 'id' | 'dataUrl'>

/**
 * The pictures of the drafts' plans, by the plans' ids. Each has a record of its own: no edit changes a picture, and the
 * database refuses a record of over 128 MB.
 */
export class PlanPictures {
  readonly #records: Table<Blob, string>
  /** As this tab has last read or written them: another file may hold another picture under the same id. */
  #stored = new Map<string, string>()

  constructor(records: Table<Blob, string>) {
    this.#records = records
  }

  /** Writes those that are new. */
  async store(plans: readonly PlanPicture[]): Promise<void> {
    const before = this.#stored
    this.#stored = new Map()
    for (const { id, dataUrl } of plans) {
      if (!dataUrl) continue
      if (before.get(id) !== dataUrl) await this.#records.put(new Blob([dataUrl]), id)
      this.#stored.set(id, dataUrl)
    }
  }

  /** The plan with its picture, if that is there and can be read. Older drafts hold it themselves. */
  async restored(plan: Underlay): Promise<Underlay> {
    if (plan.dataUrl) return plan
    const reading = this.#records.get(plan.id).then(record => record?.text())
    const dataUrl = await reading.catch(() => undefined)
    if (dataUrl) this.#stored.set(plan.id, dataUrl)
    return { ...plan, dataUrl }
  }

  /** The picture as it stands between quotes in a JSON text. A stored one needs no copy. */
  async jsonText({ id, dataUrl = '' }: PlanPicture): Promise<BlobPart> {
    const isPlain = !/[^ !#-[\]-~]/.test(dataUrl)
    const isStored = this.#stored.get(id) === dataUrl
    const record = isPlain && isStored ? await this.#records.get(id).catch(() => undefined) : undefined
    return record?.size === dataUrl.length ? record : JSON.stringify(dataUrl).slice(1, -1)
  }
}
