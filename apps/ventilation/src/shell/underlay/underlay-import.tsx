import { useCallback, useEffect, useState } from 'react'
import { failureMessage } from '../failure-message.ts'
import { useStudio } from '../studio-context.ts'
import { addImageUnderlay } from './add-underlay.ts'
import { type OpenedPdf, PdfImportDialog } from './pdf-import-dialog.tsx'
import { openPdfDocument } from './pdf-page.ts'

/** The hidden file picker of underlays, and the dialog that a PDF file leads to. */
export function UnderlayImport() {
  const studio = useStudio()
  const [pdfFile, setPdfFile] = useState<File>()
  const [opened, setOpened] = useState<OpenedPdf>()
  const close = useCallback(() => setPdfFile(undefined), [])

  useEffect(() => {
    if (!pdfFile) return
    const opening = new AbortController()
    const { signal } = opening
    openPdfDocument(pdfFile, signal).then(
      document => signal.aborted || setOpened({ name: pdfFile.name, document }),
      failure => signal.aborted || studio.notify(failureMessage(failure, 'Не удалось открыть PDF')),
    )
    return () => {
      opening.abort()
      setOpened(undefined)
    }
  }, [pdfFile, studio])

  return (
    <>
      <input
        ref={studio.underlayPicker}
        type="file"
        hidden
        accept="image/*,application/pdf,.pdf"
        onChange={({ currentTarget: picker }) => {
          const file = picker.files?.[0]
          picker.value = ''
          if (file?.type === 'application/pdf') setPdfFile(file)
          else if (file) void addImageUnderlay(studio, file)
        }}
      />
      {pdfFile && opened && <PdfImportDialog pdf={opened} onClose={close} />}
    </>
  )
}
