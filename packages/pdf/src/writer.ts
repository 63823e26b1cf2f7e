import type { TDocumentDefinitions, TFontContainer } from 'pdfmake/interfaces.js'
import { printable } from './printable.ts'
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

/** Content whose every text, also within drawings, the writer's own face can print. */
function printed<Value>(value: Value): Value {
  if (typeof value === 'string') return printable(value) as Value
  if (Array.isArray(value)) return value.map(printed) as Value
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, printed(member)])) as Value
}

export async function writePdf(
  definition: TDocumentDefinitions,
  fonts?: TFontContainer,
): Promise<Uint8Array<ArrayBuffer>> {
  const writer = await loadPdfWriter(fonts)
  const content = fonts ? definition.content : printed(definition.content)
  return new Uint8Array(await writer.createPdf({ ...definition, content }).getBuffer())
}
