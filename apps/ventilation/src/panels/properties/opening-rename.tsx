/*
 * Offers a hook that renames openings and, when only part of them can share the name, asks first.
 * The caller gets renameOpenings to hand down and question to render. A request is validated, then
 * either carried out at once or kept as pending until RenameQuestion is answered. Yes carries it
 * out, while No and closing the dialog drop it.
 */
import { Button, counted, ModalDialog } from '@marlox/ui'
import { type OpeningKind, validateOpeningRename } from '@marlox/ventilation-core'
import { useEffect, useState } from 'react'
import { useEditor, useEditorStore } from '../../editor-context.ts'
import { reportRefusal } from '../controls/report-refusal.ts'
import styles from './multi-selection-editor.module.css'

/**
 * Holds all that the rename needs, the kind included, because the selection may be a different one
 * by the time the question is answered.
 */
interface Rename {
  kind: OpeningKind
  name: string
  openingIds: string[]
  selectedCount: number
}

/**
 * Only openings that are alike share a name, so there is a question before some of a mixed group are renamed. It belongs
 * above what shows the selection: the press that leaves the name's field may choose another object.
 */
export function useOpeningRename(notify: (message: string) => void) {
  const editor = useEditorStore()
  const [pending, setPending] = useState<Rename>()

  function rename({ kind, openingIds, name }: Rename) {
    reportRefusal(editor.getState().renameSelectedOpenings(kind, openingIds, name), notify)
    setPending(undefined)
  }

  function renameOpenings(kind: OpeningKind, ids: string[], text: string) {
    // Checks against the project as it is now, not as it was at the last render. The outcome is a
    // message, a question or an immediate rename.
    const checked = validateOpeningRename(editor.getState().project.building, ids, text)
    if (!checked.ok) return notify(checked.message)
    const wanted = { ...checked, kind, name: text.trim() }
    if (checked.confirmationRequired) setPending(wanted)
    else rename(wanted)
  }

  // Undefined while nothing is pending, so the caller can render it unconditionally.
  const question = pending && (
    <RenameQuestion {...pending} onYes={() => rename(pending)} onNo={() => setPending(undefined)} />
  )
  return { renameOpenings, question }
}

interface RenameQuestionProps extends Pick<Rename, 'openingIds' | 'selectedCount'> {
  onYes: () => void
  onNo: () => void
}

function RenameQuestion({ openingIds, selectedCount, onYes, onNo }: RenameQuestionProps) {
  const highlight = useEditor(state => state.setPropertyHighlightIds)
  const highlightedIds = useEditor(state => state.propertyHighlightIds)
  // Another selection takes the highlight away.
  useEffect(() => {
    // Compares by identity, which works because openingIds is the same array as long as the
    // request is pending. An array built anew on each render would count as a foreign highlight
    // and be set again every time.
    if (highlightedIds !== openingIds) highlight(openingIds)
  }, [highlight, highlightedIds, openingIds])
  // Kept apart from the effect above so that it clears the highlight only when the question goes
  // away. As a cleanup of that effect it would also run on every change of highlightedIds and undo
  // what had just been set.
  useEffect(() => () => highlight(undefined), [highlight])

  return (
    <ModalDialog
      title="Применить общее имя?"
      className={styles.question}
      closeButton={false}
      holdsWork
      onClose={onNo}
    >
      <p>
        Общее имя будет применено к {counted(openingIds.length, 'объекту', 'объектам', 'объектам')} из{' '}
        {selectedCount}. Остальные имена сохранятся.
      </p>
      <div className="ui-dialog-actions">
        <Button onClick={onNo}>Нет</Button>
        <Button variant="primary" onClick={onYes}>
          Да
        </Button>
      </div>
    </ModalDialog>
  )
}
