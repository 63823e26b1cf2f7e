import type { Studio } from '../studio.ts'

/**
 * Notes the edits that would be lost with the draft. Calculating and choosing a level or a system are none. Gives the
 * function that ends the watch.
 */
export function noteUnfiledEdits({ editor, screen, drafts }: Studio): () => void {
  const stopEditor = editor.subscribe(({ project, history, saveState }, before) => {
    if (saveState === 'saved') return
    const edited = history !== before.history || project.name !== before.project.name
    const { freshFromFile, unfiledEdits } = screen.getState()
    if (freshFromFile || (edited && !unfiledEdits))
      screen.setState({ freshFromFile: false, unfiledEdits: unfiledEdits || edited })
  })
  const stopScreen = screen.subscribe(({ freshFromFile, unfiledEdits }, before) => {
    // The draft still holds the project from before the file. Not noted, it only costs a question too many.
    if (before.unfiledEdits && !unfiledEdits && !freshFromFile) drafts.noteFiled().catch(() => {})
  })
  return () => {
    stopEditor()
    stopScreen()
  }
}
