import type { ProjectFile } from '@marlox/ventilation-core'
import { registerCalculationTool } from './calculation-tool.ts'
import { keyOwner } from './keys/key-owner.ts'
import { releaseKeys } from './keys/release-keys.ts'
import { loadShortcuts } from './keys/shortcuts.ts'
import { handleWindowKey } from './keys/window-keys.ts'
import { dropOutdatedTypedText } from './measurement/typed-text.ts'
import { startAutosave } from './storage/autosave.ts'
import { writePartingCopy } from './storage/parting-copy.ts'
import { noteUnfiledEdits } from './storage/unfiled-edits.ts'
import type { Studio } from './studio.ts'
import { resumeCalculation } from './wall-calculation/unfinished-calculation.ts'

/** Starts everything that goes on while the studio is shown, and gives the function that ends it. */
export function runStudio(studio: Studio): () => void {
  const running = new AbortController()
  const { signal } = running
  const untilEnd = (stop: () => void) => signal.addEventListener('abort', stop)

  const frame = requestAnimationFrame(() => studio.screen.setState({ shortcuts: loadShortcuts() }))
  untilEnd(() => cancelAnimationFrame(frame))
  untilEnd(dropOutdatedTypedText(studio))
  untilEnd(showNewResults(studio))
  releaseKeys(studio, signal)

  // Keys and agents reach past the inert page, so they wait for the draft too.
  void studio.drafts.loadLocalDraft().then(draft => {
    if (signal.aborted) return
    if (draft) {
      studio.editor.getState().setProject(draft.project)
      studio.screen.setState({ unfiledEdits: !draft.filed })
      studio.commands.execute('frame', 'unseen')
      if (draft.lostPlans.length > 0)
        studio.notify(`Не удалось прочитать подложки. Добавьте их снова: ${draft.lostPlans.join(', ')}`)
    }
    untilEnd(noteUnfiledEdits(studio))
    untilEnd(registerCalculationTool(studio.editor))
    untilEnd(keepDraft(studio))
    window.addEventListener('focus', () => tellOfForeignDraft(studio), { signal })
    window.addEventListener('keydown', event => handleWindowKey(studio, event, keyOwner(event)), { signal })
    studio.screen.setState({ draftRead: true })
    void resumeCalculation(studio)
  })
  return () => running.abort()
}

/** Whoever comes back from another tab learns which of the two projects the draft holds. */
async function tellOfForeignDraft({ drafts, notify }: Studio): Promise<void> {
  const name = await drafts.foreignUnfiledName()
  if (name === undefined) return
  notify(
    `Черновик у вкладок один, и в нём проект «${name}» из другой вкладки. Правка здесь заменит его: сохраните проекты в файлы`,
  )
}

function keepDraft({ editor, screen, drafts, notify }: Studio): () => void {
  // A project that a file has replaced meanwhile is not the one of which the screen tells.
  const draftOf = (project: ProjectFile) => ({
    project,
    filed: project === editor.getState().project && !screen.getState().unfiledEdits,
  })
  const autosave = startAutosave(
    editor,
    project => drafts.saveLocalDraft(draftOf(project)),
    () => notify('Не удалось сохранить черновик. Сохраните файл проекта, чтобы не потерять изменения'),
  )
  function leave() {
    // What is being typed counts, too.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    const { project, saveState } = editor.getState()
    if (saveState !== 'saved') writePartingCopy(draftOf(project))
    autosave.flush()
  }
  window.addEventListener('pagehide', leave)
  return () => {
    window.removeEventListener('pagehide', leave)
    autosave.stop()
  }
}

/** A field that one types into stays: a refused text, too, brings back the result that its first key had outdated. */
function showNewResults({ editor, screen }: Studio): () => void {
  let timer: number | undefined
  const unsubscribe = editor.subscribe(({ project }, before) => {
    if (project.result === before.project.result) return
    clearTimeout(timer)
    if (project.result && !(document.activeElement instanceof HTMLInputElement))
      timer = window.setTimeout(() => screen.setState({ sidePanel: 'results' }))
  })
  return () => {
    unsubscribe()
    clearTimeout(timer)
  }
}
