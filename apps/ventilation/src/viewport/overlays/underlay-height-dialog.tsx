import { Button, Field, ModalDialog, markUnlessPressed, TextInput } from '@marlox/ui'
import { type Underlay, wholeMm } from '@marlox/ventilation-core'
import { useId, useState } from 'react'
import { useEditorStore } from '../../editor-context.ts'
import styles from './overlays.module.css'

export function UnderlayHeightDialog({ underlay, onClose }: { underlay: Underlay; onClose: () => void }) {
  const store = useEditorStore()
  const stored = String(wholeMm(underlay.position.z))
  const [{ value, error }, setField] = useState<{ value: string; error?: string }>({ value: stored })
  const errorId = useId()

  function apply() {
    const elevationMm = Number(value)
    if (!/^-?\d+$/.test(value)) return setField({ value, error: 'Введите целую отметку в миллиметрах' })
    const result = store.getState().setUnderlayElevation(underlay.id, elevationMm / 1000)
    if (result.ok) onClose()
    else setField({ value, error: result.message })
  }

  return (
    <ModalDialog
      title="Задать высоту подложки"
      description="Укажите отметку Z в миллиметрах."
      holdsWork={value !== stored}
      onClose={onClose}
    >
      <form
        className={styles.heightForm}
        onSubmit={event => {
          event.preventDefault()
          apply()
        }}
      >
        <Field label="Отметка Z" unit="мм" fault={error} faultId={errorId}>
          <TextInput
            label="Отметка Z"
            numeric
            inputMode="numeric"
            autoFocus
            value={value}
            invalid={error !== undefined}
            aria-describedby={error && errorId}
            onFocus={markUnlessPressed}
            onChange={text => setField({ value: text.replace(/\s/g, '') })}
            onKeyDown={event => {
              if (event.key !== 'Escape' || value === stored) return
              event.preventDefault()
              setField({ value: stored })
            }}
          />
        </Field>
        <div className="ui-dialog-actions">
          <Button onClick={onClose}>Отмена</Button>
          <Button type="submit" variant="primary">
            Применить
          </Button>
        </div>
      </form>
    </ModalDialog>
  )
}
