import writeXlsxFile, { type Cell, type Feature, type Sheet } from 'write-excel-file/universal'
import {
  findElement,
  getCellAddress,
  getOrderOfSiblings,
  insertElementMarkupAccordingToOrderOfSiblings,
  sanitizeTextContent,
  setMarkupInsideElement,
} from 'write-excel-file/utility'
import { clamp } from '../numbers.ts'

interface Table {
  title: string
  /** The names of a row's cells are the headers. */
  rows: Record<string, string | number>[]
}

/** Given a size alone the writer names no font, and each program then falls back on its own. */
const FONT = { fontFamily: 'Calibri', fontSize: 11 }

const HEADER_STYLE = {
  fontWeight: 'bold',
  textColor: '#FFFFFF',
  backgroundColor: '#176F69',
  alignVertical: 'center',
} as const

/** One sheet for each table, with a frozen header row and a filter. */
export async function writeWorkbook(
  tables: Table[],
  creator: string,
  createdAt: Date,
): Promise<Uint8Array<ArrayBuffer>> {
  const sheets = tables.map(toSheet)
  const features = [autoFilters(sheets), documentProperties(creator, createdAt)]
  const blob = await writeXlsxFile(sheets, { features, ...FONT }).toBlob()
  return new Uint8Array(await blob.arrayBuffer())
}

function toSheet({ title, rows }: Table): Sheet<Blob> {
  const headers = rows[0] ? Object.keys(rows[0]) : ['Данные']
  return {
    sheet: title,
    stickyRowsCount: 1,
    columns: headers.map(header => ({ width: clamp(header.length + 5, 12, 38) })),
    data: [
      headers.map(value => ({ value, ...HEADER_STYLE })),
      ...rows.map(row => Object.values(row).map(toCell)),
    ],
  }
}

/** A text is never taken for a formula, and a number that no reader would accept leaves its cell empty. */
function toCell(value: string | number): Cell {
  if (typeof value === 'string') return { type: String, value }
  return Number.isFinite(value) ? { type: Number, value } : null
}

// The writer has neither filters nor document properties; both are added through its extension points.

function autoFilters(sheets: Sheet<Blob>[]): Feature<Blob> {
  const ranges = sheets.map(({ data }) => `A1:${getCellAddress(data.length - 1, data[0]!.length - 1)}`)
  // Spreadsheet programs find the table that a filter sorts by this reserved name.
  const names = sheets.map(({ sheet }, index) => {
    const range = ranges[index]!.replace(/[A-Z]+|\d+/g, '$$$&')
    return `<definedName name="_xlnm._FilterDatabase" localSheetId="${index}" hidden="1">'${sheet}'!${range}</definedName>`
  })
  const sheetOrder = getOrderOfSiblings('xl/worksheets/sheet{id}.xml', 'worksheet')!
  return {
    files: {
      transform: {
        'xl/worksheets/sheet{id}.xml': {
          transform: (xml, _, { sheetIndex }) =>
            insertElementMarkupAccordingToOrderOfSiblings(
              xml,
              `<autoFilter ref="${ranges[sheetIndex]}"/>`,
              sheetOrder,
              'worksheet',
            ),
        },
        'xl/workbook.xml': {
          transform: xml => setMarkupInsideElement(xml, findElement(xml, 'definedNames')!, names.join('')),
        },
      },
    },
  }
}

/** The core properties of the package (ECMA-376, Open Packaging Conventions). */
function documentProperties(creator: string, createdAt: Date): Feature<Blob> {
  const path = 'docProps/core.xml'
  const schemas = 'http://schemas.openxmlformats.org/package/2006'
  const xml =
    '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>' +
    `<cp:coreProperties xmlns:cp="${schemas}/metadata/core-properties" xmlns:dc="http://purl.org/dc/elements/1.1/"` +
    ' xmlns:dcterms="http://purl.org/dc/terms/" xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">' +
    `<dc:creator>${sanitizeTextContent(creator)}</dc:creator>` +
    `<dcterms:created xsi:type="dcterms:W3CDTF">${createdAt.toISOString().slice(0, 19)}Z</dcterms:created>` +
    '</cp:coreProperties>'
  return {
    files: {
      transform: {
        '[Content_Types].xml': {
          insert: () =>
            `<Override PartName="/${path}" ContentType="application/vnd.openxmlformats-package.core-properties+xml"/>`,
        },
        '_rels/.rels': {
          insert: () =>
            `<Relationship Id="rId-core" Type="${schemas}/relationships/metadata/core-properties" Target="${path}"/>`,
        },
      },
      write: { files: () => ({ [path]: xml }) },
    },
  }
}
