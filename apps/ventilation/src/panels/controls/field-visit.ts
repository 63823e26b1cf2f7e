import type { EditorStore, ProjectFile } from '@marlox/ventilation-core'
import { useRef } from 'react'
import { useEditorStore } from '../../editor-context.ts'

/**
 * Makes all that is typed during one visit to a field one step of the history. Each edit replaces the last one, so
 * nothing stays of what was on the way to a refused text.
 */
export function useFieldVisit() {
  const editor = useEditorStore()
  const visit = useRef<{ start: EditorStore; project: ProjectFile }>(undefined)
  return {
    /** Makes an edit, or with none takes back the earlier ones. */
    edit(action?: () => void) {
      const state = editor.getState()
      // Whatever else has changed the document meanwhile stays.
      const goesOn = visit.current?.project === state.project
      const start = goesOn ? visit.current!.start : state
      if (goesOn) state.returnTo(start)
      action?.()
      visit.current = { start, project: editor.getState().project }
    },
    leave() {
      visit.current = undefined
    },
  }
}
