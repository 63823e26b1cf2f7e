import { readStored, writeStored } from '@marlox/ui'
import type { Studio } from '../studio.ts'

const KEY = 'luftaro.draft-filed.v1'

/** Whether all of the draft is in a file or in the library, too. Nobody knows that of a draft from before this note. */
export function isDraftFiled(): boolean {
  return readStored(KEY) === 'yes'
}

/**
 * Notes the edits that would be lost with the draft. Calculating and choosing a level or a system are none. Gives the
 * function that ends the watch.
 */
export function noteUnfiledEdits({ editor, screen }: Studio): () => void {
  const stopEditor = editor.subscribe(({ project, history, saveState }, before) => {
    if (saveState === 'saved') return
    const edited = history !== before.history || project.name !== before.project.name
    const { freshFromFile, unfiledEdits } = screen.getState()
    if (freshFromFile || (edited && !unfiledEdits))
      screen.setState({ freshFromFile: false, unfiledEdits: unfiledEdits || edited })
  })
  const stopScreen = screen.subscribe(({ freshFromFile, unfiledEdits }, before) => {
    const unchanged = freshFromFile === before.freshFromFile && unfiledEdits === before.unfiledEdits
    // The draft still holds the project from before the file.
    if (!unchanged && !freshFromFile) writeStored(KEY, unfiledEdits ? 'no' : 'yes')
  })
  return () => {
    stopEditor()
    stopScreen()
  }
}
