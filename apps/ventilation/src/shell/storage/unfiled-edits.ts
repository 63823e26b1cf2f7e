import type { Studio } from '../studio.ts'

/**
 * Notes the edits that would be lost with the draft. Calculating and choosing a level or a system are none, nor is a
 * value that one has typed and taken back. Gives the function that ends the watch.
 */
export function noteUnfiledEdits({ editor, screen, drafts }: Studio): () => void {
  let filed = screen.getState().unfiledEdits ? undefined : editor.getState()
  const stopEditor = editor.subscribe((state, before) => {
    if (state.saveState === 'saved') {
      if (state.project !== before.project) filed = state
      return
    }
    const unfiledEdits = state.history !== filed?.history || state.project.name !== filed.project.name
    const noted = screen.getState()
    if (noted.freshFromFile || unfiledEdits !== noted.unfiledEdits)
      screen.setState({ freshFromFile: false, unfiledEdits })
  })
  const stopScreen = screen.subscribe(({ freshFromFile, unfiledEdits }, before) => {
    if (!before.unfiledEdits || unfiledEdits) return
    filed = editor.getState()
    // The draft still holds the project from before the file. Not noted, it only costs a question too many.
    if (!freshFromFile) drafts.noteFiled().catch(() => {})
  })
  return () => {
    stopEditor()
    stopScreen()
  }
}
