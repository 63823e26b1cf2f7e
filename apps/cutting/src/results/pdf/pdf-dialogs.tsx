import { Button, downloadFile, ModalDialog, oncePerPress, Select } from '@marlox/ui'
import { Download } from 'lucide-react'
import { useState } from 'react'
import { OnDemand } from '../../controls/on-demand.tsx'
import { translate } from '../../language/translate.ts'
import type { PdfBundle, PdfExportProgress } from '../../report/export-messages.ts'
import { loadPreviewModule } from './pdf-chunks.ts'
import styles from './pdf-dialogs.module.css'
import { PreviewMessage } from './preview-message.tsx'
import type { PdfExport } from './use-pdf-export.ts'

function ProgressDialog({ progress, onCancel }: { progress: PdfExportProgress; onCancel: () => void }) {
  return (
    <ModalDialog holdsWork title={translate('Формируем PDF…')} onClose={onCancel}>
      <div className={styles.progress}>
        {progress.large && (
          <p role="status" className="ui-message is-warning">
            {translate(
              'Большой отчёт может формироваться долго. Если в нём больше 200 страниц, PDF будет разделён на части и сохранён в ZIP-архиве.',
            )}
          </p>
        )}
        <progress aria-label={translate('Формирование PDF')} max={100} value={progress.renderingPercent} />
        <p>{translate('Готово страниц: {0}. Частей: {1}.', progress.pages, progress.parts)}</p>
        <div className="ui-dialog-actions">
          <Button onClick={onCancel}>{translate('Отмена')}</Button>
        </div>
      </div>
    </ModalDialog>
  )
}

function PreviewDialog({
  bundle,
  onSave,
  onClose,
}: {
  bundle: PdfBundle
  onSave: () => void
  onClose: () => void
}) {
  const [shownPart, setShownPart] = useState(0)
  const isSplit = bundle.parts.length > 1
  const partOptions = bundle.parts.map(({ firstPage, pages }, index) => ({
    value: index,
    label: `${translate('Часть {0}', index + 1)} · ${firstPage}–${firstPage + pages - 1}`,
  }))
  return (
    <ModalDialog
      holdsWork
      escapable
      size="wide"
      className={styles.preview}
      title={translate('Предпросмотр PDF')}
      description={translate('Готовый документ A4 в выбранном виде. Сохранён будет этот же файл.')}
      onClose={onClose}
    >
      <div className={styles.toolbar}>
        <span>{translate('Сводка, схемы, спецификация и остатки')}</span>
        {isSplit && (
          <Select
            label={translate('Часть отчёта')}
            value={shownPart}
            options={partOptions}
            onChange={setShownPart}
          />
        )}
        <Button variant="primary" {...oncePerPress(onSave)}>
          <Download size={16} aria-hidden />
          {translate(isSplit ? 'Сохранить ZIP' : 'Сохранить PDF')}
        </Button>
      </div>
      <div className={styles.pages}>
        <OnDemand
          load={loadPreviewModule}
          waiting={<PreviewMessage failed={false} />}
          failure={<PreviewMessage failed />}
        >
          {({ PdfPagesPreview }) => <PdfPagesPreview key={shownPart} blob={bundle.parts[shownPart]!.blob} />}
        </OnDemand>
      </div>
    </ModalDialog>
  )
}

interface PdfDialogsProps {
  pdf: PdfExport
  runAction: (action: () => Promise<void>) => unknown
}

/** The progress of an export, and then its preview. */
export function PdfDialogs({ pdf: { progress, bundle, cancel, closePreview }, runAction }: PdfDialogsProps) {
  if (progress) return <ProgressDialog progress={progress} onCancel={cancel} />
  if (!bundle) return null
  return (
    <PreviewDialog
      bundle={bundle}
      onSave={() => runAction(async () => downloadFile(bundle.blob, bundle.name))}
      onClose={closePreview}
    />
  )
}
