/*
 * Asks for a name and hands it to `onSave` through the action dialog, which shows a failure and
 * keeps the typed text. The caller closes it after a successful save.
 */
import { Field, markUnlessPressed, NameInput } from '@marlox/ui'
import { useState } from 'react'
import { translate } from '../../language/translate.ts'
import { DEFAULT_ORDER_NAME } from '../../model/order.ts'
import { MAX_NAME_LENGTH } from '../../store/saved-calculations.ts'
import { ActionDialog, type ActionDialogProps } from './action-dialog.tsx'

interface SaveDialogProps extends Pick<ActionDialogProps, 'runAction'> {
  orderName: string
  onSave: (name: string) => Promise<void>
  onClose: () => void
}

export function SaveDialog({ runAction, orderName, onSave, onClose }: SaveDialogProps) {
  // An order still under the default name starts with an empty field, so the user has to type one;
  // any other name is filled in. This is read once, so a later change of `orderName` does not
  // overwrite the typing.
  const [name, setName] = useState(orderName === DEFAULT_ORDER_NAME ? '' : orderName)
  const label = translate('Название сохранения')
  // A name of spaces alone leaves the action disabled, but `onSave` gets the text untrimmed.
  return (
    <ActionDialog
      holdsWork
      runAction={runAction}
      title={translate('Сохранить результат расчёта')}
      description={translate('Сохранятся заготовки, детали, буферы и текущий результат.')}
      actionLabel="OK"
      actionDisabled={name.trim() === ''}
      onAction={() => onSave(name)}
      onClose={onClose}
    >
      <Field label={label}>
        <NameInput
          autoFocus
          optional
          required
          label={label}
          maxLength={MAX_NAME_LENGTH}
          placeholder={translate('Например, Каркас первого этажа')}
          value={name}
          onChange={setName}
          onFocus={markUnlessPressed}
        />
      </Field>
    </ActionDialog>
  )
}
