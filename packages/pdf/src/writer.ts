import type { TDocumentDefinitions, TFontContainer } from 'pdfmake/interfaces.js'
import { loadRoboto } from './roboto/load-roboto.ts'

export type {
  Content as PdfContent,
  ContentColumns as PdfColumns,
  ContentSvg as PdfDrawing,
  ContentTable as PdfTable,
  ContentText as PdfText,
  TDocumentDefinitions as PdfDefinition,
} from 'pdfmake/interfaces.js'

export type PdfWriter = Pick<typeof import('pdfmake'), 'createPdf' | 'setProgressCallback'>

/**
 * The writer, loaded on first use with the given fonts or else with its own Roboto. It is the same build in a
 * page, in a worker and under Node, and reads neither addresses nor files, whatever a document names.
 */
export async function loadPdfWriter(fonts?: TFontContainer): Promise<PdfWriter> {
  const [{ default: writer }, faces] = await Promise.all([
    import('pdfmake/build/pdfmake.js'),
    fonts ?? loadRoboto(),
  ])
  writer.setUrlAccessPolicy(() => false)
  // This build asks the policy, but lacks its setter.
  Object.assign(writer, { localAccessPolicy: () => false })
  writer.addFontContainer(faces)
  return writer
}

export async function writePdf(
  definition: TDocumentDefinitions,
  fonts?: TFontContainer,
): Promise<Uint8Array<ArrayBuffer>> {
  const writer = await loadPdfWriter(fonts)
  return new Uint8Array(await writer.createPdf(definition).getBuffer())
}
