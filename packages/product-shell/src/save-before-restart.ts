import { isDesktopPage } from './desktop-page.ts'

declare global {
  /** The program asks every page before it restarts for an update; only `true` lets it go on. */
  var marloxSaveBeforeRestart: (() => Promise<unknown>) | undefined
}

/** Lets a tool say whether its work is stored, until the returned function is called. */
export function registerSaveBeforeRestart(save: () => unknown): () => void {
  if (!globalThis.window || !isDesktopPage()) return () => {}
  const answer = async () => {
    try {
      return await save()
    } catch {
      return false
    }
  }
  globalThis.marloxSaveBeforeRestart = answer
  return () => {
    if (globalThis.marloxSaveBeforeRestart === answer) delete globalThis.marloxSaveBeforeRestart
  }
}
