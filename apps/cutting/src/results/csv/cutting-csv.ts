import {
  boardCopies,
  type CuttingBoard,
  type CuttingInput,
  type CuttingMaterial,
  type CuttingResult,
  DEFAULT_MATERIAL_ID,
} from '@marlox/cutting-core'
import { downloadFile } from '@marlox/ui/download'
import { stepMarks } from '../diagram/step-marks.ts'

/** What the file is made from: an order with its applied result. */
export interface CsvOrder {
  name: string
  result?: CuttingResult
  boards: CuttingBoard[]
  /** The tables were changed after the calculation. */
  dirty: boolean
  resultInput?: CuttingInput
  input: CuttingInput
}

const LINES_PER_CHUNK = 256

function formatMm(lengthMm: number): string {
  return lengthMm.toFixed(1).replace(/\.0$/, '').replace('.', ',')
}

/** A spreadsheet runs text that begins like a formula; the apostrophe keeps it text. */
function formatName(name: string): string {
  const text = /^[=+\-@]/.test(name) ? `'${name}` : name
  return /[;"\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text
}

function materialName(id: string, materials: CuttingMaterial[], boards: CuttingBoard[]): string {
  if (id === DEFAULT_MATERIAL_ID) return 'По умолчанию'
  return materials.find(material => material.id === id)?.name || boards[0]?.stock.label || 'По умолчанию'
}

/** Equal lines are written once, with the number of boards between their length and the rest. */
class CountedLines {
  readonly #lines = new Map<string, { length: string; rest: string; count: number }>()

  add(length: string, rest: string, count: number): void {
    const key = `${length}|${rest}`
    const line = this.#lines.get(key)
    if (line) line.count += count
    else this.#lines.set(key, { length, rest, count })
  }

  *write(kind: 'раскрой' | 'остаток', name: string): Generator<string> {
    for (const { length, rest, count } of this.#lines.values())
      yield [kind, name, length, count, rest].join(';')
  }
}

function* csvLines({ result, boards, dirty, resultInput, input }: CsvOrder): Generator<string> {
  if (!result || boards.length === 0 || dirty) throw new Error('CSV requires a current cutting result.')
  const { materials } = resultInput ?? input
  const boardsOf = Map.groupBy(boards, board => board.stock.materialId)
  for (const id of new Set([...materials.map(material => material.id), ...boardsOf.keys()])) {
    const own = boardsOf.get(id)
    if (!own) continue
    const name = formatName(materialName(id, materials, own))
    const cuts = new CountedLines()
    const remnants = new CountedLines()
    const isOffcut = (board: CuttingBoard) => board.stock.origin !== 'new'
    for (const board of [...own.filter(isOffcut), ...own.filter(board => !isOffcut(board))]) {
      const length = formatMm(board.stock.lengthMm)
      cuts.add(length, Array.from(stepMarks(board), formatMm).join(';'), boardCopies(board))
      if (board.reusable && board.remnantMm > 0) {
        remnants.add(length, `0;${formatMm(board.remnantMm)}`, boardCopies(board))
      }
    }
    yield* cuts.write('раскрой', name)
    yield* remnants.write('остаток', name)
  }
}

/** One line for each distinct layout and each distinct remnant, with the number of boards. */
export async function createCuttingCsv(order: CsvOrder, signal?: AbortSignal): Promise<Blob> {
  const chunks = ['\uFEFF']
  let lines: string[] = []
  for (const line of csvLines(order)) {
    signal?.throwIfAborted()
    lines.push(`${line}\r\n`)
    if (lines.length < LINES_PER_CHUNK) continue
    chunks.push(lines.join(''))
    lines = []
    await new Promise(resolve => setTimeout(resolve))
  }
  signal?.throwIfAborted()
  return new Blob([...chunks, lines.join('')], { type: 'text/csv;charset=utf-8' })
}

export function downloadCuttingCsv(csv: Blob, order: Pick<CsvOrder, 'name'>): void {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: file names cannot hold them
  const name = (order.name || 'Раскрой').replace(/[<>:"/\\|?*\u0000-\u001F]/g, '-').slice(0, 150)
  downloadFile(csv, `${name}.csv`)
}
