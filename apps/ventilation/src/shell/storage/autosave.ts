import type { EditorStoreApi, ProjectFile } from '@marlox/ventilation-core'

const DELAY_MS = 650

interface Autosave {
  /** Writes a waiting change at once. */
  flush: () => void
  /** Writes a waiting change and follows no more. */
  stop: () => void
}

/**
 * Writes the project a moment after its last change and keeps the save state true to what is stored.
 * `onFailure` hears of the first failure in a row; the next change is the next try.
 */
export function startAutosave(
  editor: EditorStoreApi,
  write: (project: ProjectFile) => Promise<void>,
  onFailure: () => void,
): Autosave {
  let waiting: ProjectFile | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let failing = false

  function flush() {
    clearTimeout(timer)
    const project = waiting
    waiting = undefined
    if (!project) return
    write(project).then(
      () => {
        failing = false
        settle(project, 'saved')
      },
      () => {
        if (!failing) onFailure()
        failing = true
        settle(project, 'unsaved')
      },
    )
  }

  function settle(written: ProjectFile, state: 'saved' | 'unsaved') {
    const { project, markSaved } = editor.getState()
    if (project === written && !waiting) markSaved(state)
  }

  const unsubscribe = editor.subscribe(({ project, saveState, markSaved }, before) => {
    // A project that was opened counts as saved, and is written after its first edit.
    if (saveState === 'saved' || project === before.project) return
    waiting = project
    clearTimeout(timer)
    timer = setTimeout(flush, DELAY_MS)
    // A failure stays in sight until a write succeeds.
    if (saveState !== 'saving' && !failing) markSaved('saving')
  })

  return {
    flush,
    stop() {
      unsubscribe()
      flush()
    },
  }
}
