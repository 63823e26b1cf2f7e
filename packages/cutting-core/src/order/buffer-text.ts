import { parseCellNumber, splitAtEachTab, splitFields } from './buffer-fields.ts'
import { MAX_ROW_PIECES, type PartRow, type StockRow } from './draft.ts'

/** One refused line of a pasted text; `line` counts from 1, blank lines included. */
export interface BufferIssue {
  line: number
  message: string
}

export interface BufferParseResult<Row> {
  rows: Row[]
  issues: BufferIssue[]
}

export function splitBufferLines(text: string): string[] {
  return text.replace(/^\uFEFF/, '').split(/\r\n|\r|\n/)
}

/** Stands for a line break within a cell. */
const CELL_BREAK = '\u2028'

/** A spreadsheet puts a cell that has line breaks in quotes. Without the breaks its row is one line. */
function joinBrokenCells(text: string): string {
  return text.replace(/(?<=^|\t)"(?:[^"\t]|"")*"(?=\t|$)|(?<=^|;)"(?:[^";]|"")*"(?=;|$)/gm, cell =>
    cell.replace(/\r\n|\r|\n/g, CELL_BREAK),
  )
}

type FieldName = 'Длина' | 'Количество' | 'Ширина реза' | 'Торцевание' | 'Деловой остаток'

function readBufferField(text: string | undefined, name: FieldName): number | null {
  if (!text?.trim()) return null
  const value = parseCellNumber(text)
  if (value === null || value < 0) throw new Error(`Некорректное поле «${name}».`)
  return value
}

function readLength(text: string | undefined): number {
  const length = readBufferField(text, 'Длина')
  if (length === null) throw new Error('Укажите длину.')
  if (length <= 0) throw new Error('Длина должна быть больше нуля.')
  return length
}

const WHOLE_QUANTITY = 'Количество должно быть целым числом не меньше нуля.'

function readStockLine(fields: string[]): StockRow {
  if (fields.length > 6) throw new Error('Ожидается не более шести полей.')
  const lengthMm = readLength(fields[0])
  const trimMm = readBufferField(fields[4], 'Торцевание')
  if (trimMm !== null && trimMm >= lengthMm) {
    throw new Error('Торцевание должно быть меньше длины заготовки.')
  }
  if (!fields[1]?.trim()) throw new Error('Укажите количество.')
  const quantity = parseCellNumber(fields[1])
  if (quantity === null || !Number.isSafeInteger(quantity) || quantity < 0) throw new Error(WHOLE_QUANTITY)
  return {
    id: crypto.randomUUID(),
    material: fields[2] ?? '',
    lengthMm,
    quantity,
    kerfMm: readBufferField(fields[3], 'Ширина реза'),
    trimMm,
    minRemnantMm: readBufferField(fields[5], 'Деловой остаток'),
  }
}

function readPartLine(fields: string[]): PartRow {
  if (fields.length > 4) throw new Error('Ожидается не более четырёх полей.')
  const lengthMm = readLength(fields[0])
  const quantity = readBufferField(fields[1], 'Количество')
  if (quantity === null) throw new Error('Укажите количество.')
  if (!Number.isSafeInteger(quantity)) throw new Error(WHOLE_QUANTITY)
  if (quantity > MAX_ROW_PIECES) throw new Error('В строке допускается не более 1000 деталей.')
  return {
    id: crypto.randomUUID(),
    lengthMm,
    quantity,
    material: fields[2] ?? '',
    description: fields[3] ?? '',
  }
}

/** Where each field of a line begins when tabs lead to stops so far apart. */
function fieldStarts(line: string, tabStop: number): number[] {
  const starts: number[] = []
  let column = 0
  for (const cell of line.split('\t')) {
    if (cell.trim() !== '') starts.push(column)
    column += cell.length + tabStop - ((column + cell.length) % tabStop)
  }
  return starts
}

/** Whether the text was written by hand in columns, for which a short field takes more tabs than a long one. */
function isAligned(lines: string[], tabs: number[]): boolean {
  const tabbed = lines.filter((line, index) => tabs[index] && line.trim() !== '')
  if (new Set(tabs.filter(count => count > 0)).size < 2) return false
  return [8, 4].some(tabStop => {
    const starts = tabbed.map(line => fieldStarts(line, tabStop))
    const columns = starts.reduce((longest, line) => (line.length > longest.length ? line : longest))
    return starts.every(line => line.every((start, field) => start === columns[field]))
  })
}

/** How a table's lines are read. */
interface LineReader<Row> {
  read: (fields: string[]) => Row
  numberColumns: number[]
}

/** Each tab parts two cells, however many there are: what stands in one column may not slip into another. */
function readTabbedLine<Row>(
  line: string,
  { read, numberColumns }: LineReader<Row>,
  origin: 'aligned' | 'table' | 'alone',
): Row {
  const cells = splitAtEachTab(line)
  // No length holds a separator: these tabs only follow one.
  if (/;|:$/.test(cells[0]!)) return read(splitFields(line))
  try {
    return read(cells)
  } catch (fault) {
    // Tabs that only align a line written by hand show, if it stands alone, by a name that ends in a number's place.
    const end = cells.length - 1
    const endsWithName = numberColumns.includes(end) && parseCellNumber(cells[end]!) === null
    if (origin === 'table' || (origin === 'alone' && !endsWithName)) throw fault
    try {
      return read(splitFields(line))
    } catch {
      throw fault
    }
  }
}

function parseLines<Row>(text: string, reader: LineReader<Row>): BufferParseResult<Row> {
  const result: BufferParseResult<Row> = { rows: [], issues: [] }
  const lines = splitBufferLines(joinBrokenCells(text))
  const tabs = lines.map(line => line.split('\t').length - 1)
  const aligned = isAligned(lines, tabs)
  let number = 1
  for (const [index, row] of lines.entries()) {
    const line = row.replaceAll(CELL_BREAK, ' ')
    const isInTable = tabs[index] === tabs[index - 1] || tabs[index] === tabs[index + 1]
    const origin = aligned ? 'aligned' : isInTable ? 'table' : 'alone'
    try {
      if (line.trim() !== '')
        result.rows.push(tabs[index] ? readTabbedLine(line, reader, origin) : reader.read(splitFields(line)))
    } catch (error) {
      const message = (error instanceof Error && error.message) || 'Ошибка строки.'
      result.issues.push({ line: number, message })
    }
    number += row.split(CELL_BREAK).length
  }
  return result
}

/** Lines of length, quantity, material, kerf, trim and remnant threshold. */
export function parseStockBuffer(text: string): BufferParseResult<StockRow> {
  return parseLines(text, { read: readStockLine, numberColumns: [0, 1, 3, 4, 5] })
}

/** Lines of length, quantity, material and description. */
export function parsePartBuffer(text: string): BufferParseResult<PartRow> {
  return parseLines(text, { read: readPartLine, numberColumns: [0, 1] })
}
