import type { PdfDocument } from '@marlox/pdf/rasteriser'
import { Button, ModalDialog } from '@marlox/ui'
import { useEffect, useState } from 'react'
import { failureMessage } from '../failure-message.ts'
import { useStudio } from '../studio-context.ts'
import { addPdfUnderlay } from './add-underlay.ts'
import styles from './pdf-import-dialog.module.css'
import { type RenderedPage, renderPdfPage } from './pdf-page.ts'

const PREVIEW_SIDE_PX = 280
const IMPORT_SIDE_PX = 8000

export interface OpenedPdf {
  name: string
  document: PdfDocument
}

export function PdfImportDialog({ pdf, onClose }: { pdf: OpenedPdf; onClose: () => void }) {
  const studio = useStudio()
  const [selectedPage, setSelectedPage] = useState(1)
  const [rendered, setRendered] = useState<RenderedPage>()
  const [importing, setImporting] = useState(false)
  const previewUrl = rendered?.pageNumber === selectedPage ? rendered.dataUrl : undefined
  const previewLoading = previewUrl === undefined
  const pages = Array.from({ length: pdf.document.numPages }, (_, index) => index + 1)

  useEffect(() => {
    let current = true
    renderPdfPage(pdf.document, selectedPage, PREVIEW_SIDE_PX).then(
      page => current && setRendered(page),
      failure => {
        if (!current) return
        onClose()
        studio.notify(failureMessage(failure, 'Не удалось показать страницу PDF'))
      },
    )
    return () => {
      current = false
    }
  }, [pdf, selectedPage, studio, onClose])

  async function importPage() {
    setImporting(true)
    try {
      await addPdfUnderlay(studio, pdf.name, await renderPdfPage(pdf.document, selectedPage, IMPORT_SIDE_PX))
      onClose()
    } catch (failure) {
      setImporting(false)
      studio.notify(failureMessage(failure, 'Не удалось импортировать страницу PDF'))
    }
  }

  return (
    <ModalDialog title="Импорт страницы PDF" locked={importing} onClose={onClose}>
      <div className={styles.content}>
        <p>{pdf.name} · выберите лист для подложки</p>
        <div className={styles.chooser}>
          <div className={styles.preview}>
            {previewLoading ? 'Готовим просмотр…' : <img src={previewUrl} alt={`Страница ${selectedPage}`} />}
          </div>
          <fieldset aria-label="Страницы PDF" className={styles.pages} disabled={importing}>
            {pages.map(page => (
              <Button key={page} aria-pressed={page === selectedPage} onClick={() => setSelectedPage(page)}>
                {page}
              </Button>
            ))}
          </fieldset>
        </div>
        <p className="ui-note">Страница будет импортирована как PNG: большая сторона 8000 пикселей.</p>
        <div className="ui-dialog-actions">
          <Button disabled={importing} onClick={onClose}>
            Отмена
          </Button>
          <Button variant="primary" disabled={previewLoading || importing} onClick={importPage}>
            {importing ? 'Импортируем…' : 'Импортировать'}
          </Button>
        </div>
      </div>
    </ModalDialog>
  )
}
