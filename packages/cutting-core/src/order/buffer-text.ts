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

/**
 * A spreadsheet puts a cell that has line breaks in quotes. Without the breaks its row is one line. A quote that stands
 * alone in its field opens no cell: it repeats the name above.
 */
function joinBrokenCells(text: string): string {
  return text.replace(/(?<=^|[\t;])"(?! *[;\r\n])(?:[^"\t]|"")*"(?=[\t;]|$)/gm, cell =>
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
const DOUBTFUL_COLUMN =
  'Неясно, в каком столбце значение. Вставляйте списки по одному или разделяйте поля точкой с запятой.'

/** No saw cuts wider: such a number is a price or another column of a foreign list. */
const WIDEST_KERF_MM = 100

function readKerf(text: string | undefined): number | null {
  const kerfMm = readBufferField(text, 'Ширина реза')
  if (kerfMm !== null && kerfMm > WIDEST_KERF_MM) throw new Error('Некорректное поле «Ширина реза».')
  return kerfMm
}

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
    kerfMm: readKerf(fields[3]),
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

const TAB_STOPS = [8, 4]

interface FieldPlace {
  column: number
  /** One tab leads to it from the field before, or it is the first. */
  isNext: boolean
}

/** Where the fields of a line stand when tabs lead to stops so far apart. */
function fieldPlaces(line: string, tabStop: number): FieldPlace[] {
  const places: FieldPlace[] = []
  const cells = line.split('\t').map(cell => cell.trimEnd())
  let column = 0
  for (const [index, cell] of cells.entries()) {
    if (cell !== '') places.push({ column, isNext: index === 0 || cells[index - 1] !== '' })
    column += cell.length + tabStop - ((column + cell.length) % tabStop)
  }
  return places
}

function tabbedLines(lines: string[]): string[] {
  return lines.filter(line => line.includes('\t') && line.trim() !== '')
}

/** A list of cells has as many tabs in each line. */
function isOneTable(lines: string[]): boolean {
  return new Set(tabbedLines(lines).map(line => line.split('\t').length)).size < 2
}

/**
 * Whether the text was written by hand in columns, for which a short field takes more tabs than a long one. A stop that
 * every line skips makes room for no field: there are empty cells.
 */
function isAligned(lines: string[]): boolean {
  const tabbed = tabbedLines(lines)
  // Only a row of cells ends with an empty one.
  if (tabbed.some(line => line.endsWith('\t'))) return false
  return TAB_STOPS.some(tabStop => {
    const places = tabbed.map(line => fieldPlaces(line, tabStop))
    const widest = places.reduce((longest, line) => (line.length > longest.length ? line : longest))
    return (
      places.every(line => line.every(({ column }, field) => column === widest[field]!.column)) &&
      widest.every((_, field) => places.some(line => line[field]?.isNext))
    )
  })
}

/** The lines with a field past more tabs that stands where a line with other tabs has it past one. */
function findPartlyAligned(lines: string[]): Set<number> {
  const direct = new Map<string, Set<number>>()
  const distant: { index: number; tabs: number; place: string }[] = []
  for (const [index, line] of lines.entries()) {
    if (!line.includes('\t')) continue
    const tabs = line.split('\t').length
    for (const tabStop of TAB_STOPS) {
      for (const [field, { column, isNext }] of fieldPlaces(line, tabStop).entries()) {
        const place = `${tabStop} ${field} ${column}`
        if (isNext) direct.set(place, (direct.get(place) ?? new Set()).add(tabs))
        else distant.push({ index, tabs, place })
      }
    }
  }
  const isAlsoDirect = ({ tabs, place }: { tabs: number; place: string }) =>
    [...(direct.get(place) ?? [])].some(others => others !== tabs)
  return new Set(distant.filter(isAlsoDirect).map(({ index }) => index))
}

/** How a table's lines are read. */
interface LineReader<Row> {
  read: (fields: string[]) => Row
  isNumberColumn: (column: number) => boolean
}

function isReadable<Row>(fields: string[], read: (fields: string[]) => Row): boolean {
  try {
    read(fields)
    return true
  } catch {
    return false
  }
}

/** Each tab parts two cells, however many there are: what stands in one column may not slip into another. */
function readTabbedLine<Row>(
  line: string,
  { read, isNumberColumn }: LineReader<Row>,
  isInTable: boolean,
): Row {
  const cells = splitAtEachTab(line)
  // No length holds a separator: these tabs only follow one.
  if (/;|:$/.test(cells[0]!)) return read(splitFields(line))
  try {
    return read(cells)
  } catch (fault) {
    // Tabs that only align a line written by hand show, if it stands alone, by a name that ends in a number's place.
    const end = cells.length - 1
    const endsWithName = isNumberColumn(end) && parseCellNumber(cells[end]!) === null
    const fields = splitFields(line)
    if (isInTable || !endsWithName || !isReadable(fields, read)) throw fault
    return read(fields)
  }
}

/**
 * The tabs past a short field look just like an empty cell: what follows them belongs to its own column or to the one
 * before.
 */
function isDoubtful<Row>(line: string, read: (fields: string[]) => Row): boolean {
  const readings = [splitAtEachTab(line), splitFields(line)]
  return readings[0]!.length !== readings[1]!.length && readings.every(fields => isReadable(fields, read))
}

/**
 * In `1 850 8` or `11 700 - 8 шт` plain blanks group the digits of a length and part it from the quantity. Nobody cuts
 * hundreds of pieces shorter than 10 mm; of longer ones a further number tells.
 */
const GROUPED_BY_HAND =
  /^(?:\d +\d{3}(?!\d)[^;:\t]*|\d\d (?:0\d\d|\d{3} +(?:(?:[-–—=*×xх]|мм) *)?\d+(?:шт\.?)?)(?: [^;:\t]*)?)$/i

function parseLines<Row>(text: string, reader: LineReader<Row>): BufferParseResult<Row> {
  const result: BufferParseResult<Row> = { rows: [], issues: [] }
  const lines = splitBufferLines(joinBrokenCells(text))
  const tabs = lines.map(line => line.split('\t').length - 1)
  const hasOneTable = isOneTable(lines)
  const areAligned = !hasOneTable && isAligned(lines)
  const partlyAligned = hasOneTable ? new Set<number>() : findPartlyAligned(lines)
  let number = 1
  for (const [index, row] of lines.entries()) {
    const line = row.replaceAll(CELL_BREAK, ' ')
    const isInTable = tabs[index] === tabs[index - 1] || tabs[index] === tabs[index + 1]
    try {
      if (line.trim() !== '') {
        const mayBeAligned = areAligned || partlyAligned.has(index)
        if (GROUPED_BY_HAND.test(line.trim()) || (mayBeAligned && isDoubtful(line, reader.read))) {
          throw new Error(DOUBTFUL_COLUMN)
        }
        const hasCells = tabs[index]! > 0 && !areAligned
        result.rows.push(hasCells ? readTabbedLine(line, reader, isInTable) : reader.read(splitFields(line)))
      }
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
  return parseLines(text, { read: readStockLine, isNumberColumn: column => column !== 2 })
}

/** Lines of length, quantity, material and description. */
export function parsePartBuffer(text: string): BufferParseResult<PartRow> {
  return parseLines(text, { read: readPartLine, isNumberColumn: column => column < 2 })
}
