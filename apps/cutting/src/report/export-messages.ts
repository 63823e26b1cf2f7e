import type { CuttingMaterial } from '@marlox/cutting-core'
import type { Language } from '@marlox/product-shell/language'
import type { CuttingOrder } from '../model/order.ts'
import type { ReportOptions } from './report-options.ts'

export const EXPORT_FAILURE = 'Не удалось создать PDF.'

export interface PdfExportRequest {
  type?: undefined
  order: CuttingOrder
  materials: CuttingMaterial[]
  options: ReportOptions
  language: Language
}

export interface PdfExportProgress {
  /** In the finished parts. */
  pages: number
  parts: number
  /** The report is long and may be split. */
  large: boolean
  /** Of the part that is being drawn. */
  renderingPercent?: number
}

export interface PdfBundlePart {
  blob: Blob
  pages: number
  /** Within the whole report. */
  firstPage: number
  name: string
}

/** The file to save, which is the only part or a ZIP of all, and the parts for the preview. */
export interface PdfBundle {
  blob: Blob
  name: string
  parts: PdfBundlePart[]
}

export type PdfWorkerRequest = { type: 'warm' } | PdfExportRequest

export type PdfWorkerReply =
  | { type: 'ready' }
  | { type: 'progress'; progress: PdfExportProgress }
  | { type: 'complete'; bundle: PdfBundle }
  | { type: 'error'; message: string }
