/*
 * Puts a question in front of renaming part of a group of openings. A rename that needs consent
 * waits in local state, and as long as it waits its openings are highlighted and a dialog is open.
 * Whether consent was needed or not, the change ends in rename, which calls the store, reports a
 * refusal and clears the state.
 */
import { Button, ModalDialog } from '@marlox/ui'
import { type OpeningKind, validateOpeningRename, type WallOpening } from '@marlox/ventilation-core'
import { useEffect, useState } from 'react'
import { useEditorStore } from '../../editor-context.ts'
import type { Notifying } from '../controls/panel-parts.tsx'
import { reportRefusal } from '../controls/report-refusal.ts'
import { OpeningFields } from './fields/opening-fields.tsx'
import styles from './multi-selection-editor.module.css'

interface Rename {
  name: string
  openingIds: string[]
  /**
   * The size of the whole group, shown beside the number of openingIds, as in 2 out of 3.
   */
  selectedCount: number
}

interface OpeningGroupProps extends Notifying {
  kind: OpeningKind
  openings: WallOpening[]
}

/** Only openings that are alike share a name, so a mixed group is asked before some of it is renamed. */
export function OpeningGroup({ kind, openings, notify }: OpeningGroupProps) {
  // The store itself is held, not a slice of it, so the handlers and the effect read the state as
  // it is when they run.
  const editor = useEditorStore()
  const [pending, setPending] = useState<Rename>()
  const close = () => setPending(undefined)

  useEffect(() => {
    if (!pending) return
    const { setPropertyHighlightIds } = editor.getState()
    setPropertyHighlightIds(pending.openingIds)
    // Runs when the pending rename changes and when the component goes away, so the highlight does
    // not outlive the question.
    return () => setPropertyHighlightIds(undefined)
  }, [pending, editor])

  function rename({ openingIds, name }: Rename) {
    reportRefusal(editor.getState().renameSelectedOpenings(kind, openingIds, name), notify)
    // Closes the dialog after a refusal too; the reason then reaches the user through notify.
    close()
  }

  function askToRename(text: string) {
    const checked = validateOpeningRename(
      editor.getState().project.building,
      openings.map(({ id }) => id),
      text,
    )
    // A failed check ends here with its message, and no dialog opens.
    if (!checked.ok) return notify(checked.message)
    const wanted = { ...checked, name: text.trim() }
    if (checked.confirmationRequired) setPending(wanted)
    else rename(wanted)
  }

  return (
    <>
      <OpeningFields kind={kind} openings={openings} onRename={askToRename} notify={notify} />
      {pending && (
        <ModalDialog
          title="Применить общее имя?"
          className={styles.question}
          closeButton={false}
          onClose={close}
        >
          <p>
            Общее имя будет применено к {pending.openingIds.length} объектам из {pending.selectedCount}.
            Остальные имена сохранятся.
          </p>
          <div className="ui-dialog-actions">
            <Button autoFocus onClick={close}>
              Нет
            </Button>
            <Button variant="primary" onClick={() => rename(pending)}>
              Да
            </Button>
          </div>
        </ModalDialog>
      )}
    </>
  )
}
