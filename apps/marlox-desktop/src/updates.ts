import type { UpdateState } from './page-bridge.ts'

/** What the host asks of the updater. */
export interface Updates {
  readonly state: UpdateState
  check(): Promise<void>
  install(): Promise<void> | void
}

/** A program that no feed keeps current. */
export const noUpdates: Updates = {
  state: { status: 'unavailable', message: 'Канал обновлений пока не опубликован.' },
  async check() {},
  install() {
    throw new Error('No permitted update')
  },
}
