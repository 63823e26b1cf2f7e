/*
 * Saves the calculated order as a CSV file, after a dialog that explains the format unless the
 * user has switched that help off. A press of the button either opens the dialog or goes straight
 * to `save`, which loads the CSV code, builds the text and starts the download. One abort
 * controller stands for the running save: closing the dialog or unmounting the component aborts
 * it, and a save that was aborted changes no state afterwards.
 */
import { Button, Checkbox, ModalDialog, readStored, removeStored, writeStored } from '@marlox/ui'
import { Download } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { loadOnce } from '../../controls/load-once.ts'
import { translate } from '../../language/translate.ts'
import type { CuttingOrder } from '../../model/order.ts'
import styles from './csv-dialog.module.css'
import { CSV_EXAMPLE } from './csv-example.ts'

const SKIP_HELP_KEY = 'quenvar-cutting-csv-skip-help-v1'

/**
 * The CSV code is imported when a save first needs it, not with the page.
 */
const loadCsvWriter = loadOnce(() => import('./cutting-csv.ts'))

/** The button that saves the result as CSV, and the dialog that explains the file first. */
export function CsvDialog({ order, disabled }: { order: CuttingOrder; disabled: boolean }) {
  const [skipsHelp, setSkipsHelp] = useState(() => readStored(SKIP_HELP_KEY) === '1')
  const [open, setOpen] = useState(false)
  const [preparing, setPreparing] = useState(false)
  const [failed, setFailed] = useState(false)
  // A ref, because it changes at once: a second click before the next render already finds the
  // controller and is turned away.
  const running = useRef<AbortController>(undefined)
  useEffect(() => () => running.current?.abort(), [])

  // Also runs after a finished save, where the abort has nothing left to stop and clearing the ref
  // lets the next save begin.
  function endExport() {
    running.current?.abort()
    running.current = undefined
    setPreparing(false)
  }

  function close() {
    endExport()
    setOpen(false)
  }

  async function save() {
    if (disabled || running.current) return
    running.current = new AbortController()
    const { signal } = running.current
    setPreparing(true)
    setFailed(false)
    try {
      const { createCuttingCsv, downloadCuttingCsv } = await loadCsvWriter()
      const csv = await createCuttingCsv(order, signal)
      // Loading the module takes no signal, so this last check keeps a cancelled save from still
      // downloading a file.
      signal.throwIfAborted()
      downloadCuttingCsv(csv, order)
      close()
    } catch {
      // Whoever aborted has already reset the state, and a newer save may own the ref by now, so
      // nothing is touched here.
      if (signal.aborted) return
      endExport()
      setFailed(true)
      // With the help skipped the dialog is closed, and it is the only place where the failure is
      // shown.
      setOpen(true)
    }
  }

  function press() {
    setFailed(false)
    if (skipsHelp) void save()
    else setOpen(true)
  }

  // The choice is stored as soon as the box is ticked, so it holds even if the dialog is then
  // cancelled.
  function skipHelp(skips: boolean) {
    setSkipsHelp(skips)
    if (skips) writeStored(SKIP_HELP_KEY, '1')
    else removeStored(SKIP_HELP_KEY)
  }

  return (
    <>
      <Button disabled={disabled || preparing} aria-busy={preparing} onClick={press}>
        <Download size={16} aria-hidden />
        {translate('Сохранить CSV')}
      </Button>
      {open && (
        <ModalDialog
          title={translate('Сохранить CSV')}
          description={translate(
            'Одна строка — одинаковый раскрой или деловые остатки одного размера. Поля разделены точкой с запятой.',
          )}
          onClose={close}
        >
          <div className={styles.help}>
            <p>
              {translate(
                'Порядок полей: тип; материал; длина использованной заготовки; количество; 0; шаговые размеры.',
              )}
            </p>
            <p>
              {translate(
                'Шаговые размеры отсчитываются после торцевания и учитывают ширину реза. Для остатка указываются только 0 и его длина; мелкие отходы не выгружаются.',
              )}
            </p>
            <pre lang="ru" className={styles.example}>
              {CSV_EXAMPLE}
            </pre>
            <p>
              {translate(
                'CSV содержит весь результат с группировкой, независимо от вида схем. Числа записываются с десятичной запятой, файл — в UTF-8 без строки заголовков.',
              )}
            </p>
            <Checkbox checked={skipsHelp} onChange={skipHelp}>
              {translate('Не показывать больше')}
            </Checkbox>
            {failed && (
              <p role="alert" className="ui-message is-risk">
                {translate('Не удалось сохранить CSV. Повторите попытку.')}
              </p>
            )}
            <div className="ui-dialog-actions">
              <Button onClick={close}>{translate('Отмена')}</Button>
              <Button variant="primary" disabled={disabled || preparing} onClick={save}>
                {translate(preparing ? 'Подготовка CSV…' : 'Сохранить')}
              </Button>
            </div>
          </div>
        </ModalDialog>
      )}
    </>
  )
}
