import { isDesktopPage } from '@marlox/product-shell/desktop-page'
import type { EnvelopeInput } from '@marlox/thermal-core'
import { Button, copyText } from '@marlox/ui'
import { FileImage, FileText, Link } from 'lucide-react'
import { useEffect, useState } from 'react'
import { buildShareUrl } from '../link/share-url.ts'
import type { EnvelopeCalculationState } from '../model/calculation-state.ts'
import type { WoodSpecies } from '../texts/wood-species.ts'
import { addressWindow, publicAddress } from './address-window.ts'

/** Fetched at the first report. What the browser says of a missing file is nothing for the user. */
const loadReport = () =>
  import('../report/report-download.ts').catch(() => {
    throw new Error()
  })

type ReportKind = 'pdf' | 'png'

interface ExportRowProps {
  /** The construction as it is edited now: the link carries it. */
  input: EnvelopeInput
  /** The calculated one, with its result: the report shows them. */
  calculation: EnvelopeCalculationState
  /** The press that leaves the settlement box takes what was typed there: what is handed on waits for that place. */
  isChoosingPlace: boolean
  woodSpecies: WoodSpecies
  onNotice: (notice: string) => void
}

/** Hands the calculation on, as a report or as a link. */
export function ExportRow({ input, calculation, isChoosingPlace, woodSpecies, onNotice }: ExportRowProps) {
  const [asked, setAsked] = useState<ReportKind | 'link'>()
  // A button that is pressed stays enabled, also while the place that the press has taken is calculated.
  const [pressed, setPressed] = useState(false)
  const [exporting, setExporting] = useState<ReportKind>()

  async function exportReport(kind: ReportKind) {
    setExporting(kind)
    onNotice('')
    try {
      const report = await loadReport()
      const download = kind === 'pdf' ? report.downloadEnvelopePdf : report.downloadEnvelopePng
      await download(calculation.input, calculation.result, woodSpecies)
    } catch (failure) {
      onNotice(messageOf(failure) || `Не удалось создать ${kind.toUpperCase()}. Попробуйте ещё раз.`)
    } finally {
      setExporting(undefined)
    }
  }

  async function copyShareLink() {
    onNotice('')
    try {
      const link = publicAddress(buildShareUrl(input, addressWindow().location.href))
      await copyText(link)
      onNotice(`Ссылка на расчёт скопирована${isDesktopPage() ? whereItOpens(link) : ''}`)
    } catch (failure) {
      onNotice(messageOf(failure) || 'Не удалось скопировать ссылку.')
    }
  }

  useEffect(() => {
    if (!asked || isChoosingPlace || (asked !== 'link' && calculation.pending)) return
    setAsked(undefined)
    if (asked === 'link') void copyShareLink()
    else if (calculation.result.valid) void exportReport(asked)
  })

  function ask(kind: ReportKind) {
    setPressed(false)
    setAsked(kind)
  }

  const disabled = !calculation.result.valid || (calculation.pending && !pressed) || exporting !== undefined
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot lay its buttons out in one row
    <div className="thermal-export" role="group" aria-label="Экспорт и ссылка на расчёт">
      <Button disabled={disabled} onPointerDown={() => setPressed(true)} onClick={() => ask('pdf')}>
        <FileText size={15} aria-hidden /> {exporting === 'pdf' ? 'Подготовка…' : 'Отчёт PDF'}
      </Button>
      <Button disabled={disabled} onPointerDown={() => setPressed(true)} onClick={() => ask('png')}>
        <FileImage size={15} aria-hidden /> {exporting === 'png' ? 'Подготовка…' : 'Отчёт PNG'}
      </Button>
      <Button onClick={() => setAsked('link')}>
        <Link size={15} aria-hidden /> Ссылка на расчёт
      </Button>
    </div>
  )
}

/** The program opens no links, and may not know the site that does. */
function whereItOpens(link: string): string {
  const site = '. Она открывается только на сайте'
  return isDesktopPage(link) ? `${site}, а его адрес программе не известен.` : `${site}.`
}

function messageOf(failure: unknown): string {
  return failure instanceof Error ? failure.message : ''
}
