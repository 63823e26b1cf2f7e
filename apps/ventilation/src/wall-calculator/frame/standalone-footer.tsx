/*
 * Keeps the draft of the calculation while it is mounted, and offers the report as a PDF once the
 * result is valid. Failures of either are shown as alerts beside the button.
 */
import type { EnvelopeResult } from '@marlox/thermal-core'
import { Button } from '@marlox/ui'
import { Download } from 'lucide-react'
import { useState } from 'react'
import { downloadWallReportPdf } from '../report/download-report.ts'
import type { InputProps } from '../wall-calculation.ts'
import styles from './frame.module.css'
import { useDraft } from './use-draft.ts'

export function StandaloneFooter({ input, setInput, result }: InputProps & { result: EnvelopeResult }) {
  // More than a status: on mounting, the hook may replace the input with a stored draft, and it
  // writes later changes back.
  const draftKept = useDraft({ input, setInput })
  const [reportFailed, setReportFailed] = useState(false)

  function download() {
    // Clears the alert of an earlier attempt, so that it does not stand over a new one that
    // succeeds.
    setReportFailed(false)
    downloadWallReportPdf(input, result).catch(() => setReportFailed(true))
  }

  return (
    <footer className={styles.footer}>
      {draftKept ? (
        <small>Черновик сохраняется на этом устройстве</small>
      ) : (
        <span role="alert" className="ui-tone-risk">
          Не удалось сохранить черновик на этом устройстве. Скачайте PDF, чтобы не потерять расчёт.
        </span>
      )}
      {reportFailed && (
        <span role="alert" className="ui-tone-risk">
          Не удалось создать PDF. Попробуйте ещё раз.
        </span>
      )}
      <Button variant="primary" disabled={!result.valid} onClick={download}>
        <Download size={15} aria-hidden />
        Скачать PDF
      </Button>
    </footer>
  )
}
