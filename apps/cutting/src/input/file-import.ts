import {
  MAX_TABLE_ROWS,
  parsePartBuffer,
  parseStockBuffer,
  ROW_LIMIT_MESSAGE,
  splitBufferLines,
} from '@marlox/cutting-core'

type ImportKind = 'stocks' | 'parts'

const mostBytes = 2 * 1024 * 1024
const tooLarge = 'Размер файла не должен превышать 2 МиБ.'
const notText = 'Файл должен содержать текстовые строки заготовок или деталей.'

// biome-ignore lint/suspicious/noControlCharactersInRegex: control characters tell that a file is no text
const refusedCharacters = /[\u0000-\u0008\u000B\u000C\u000E-\u001F\uFFFD]/

function decodeStrictly(bytes: Uint8Array, encoding: string): string {
  return new TextDecoder(encoding, { fatal: true }).decode(bytes)
}

function decodeBytes(bytes: Uint8Array): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return decodeStrictly(bytes.subarray(2), 'utf-16le')
  if (bytes[0] === 0xfe && bytes[1] === 0xff) return decodeStrictly(bytes.subarray(2), 'utf-16be')
  try {
    return decodeStrictly(bytes, 'utf-8')
  } catch {
    return decodeStrictly(bytes, 'windows-1251')
  }
}

/** Text of a file in UTF-16 with its mark, UTF-8 or Windows-1251, with LF line ends. */
function decodeImportText(bytes: Uint8Array): string {
  if (bytes.length > mostBytes) throw new Error(tooLarge)
  let text: string
  try {
    text = decodeBytes(bytes)
  } catch {
    throw new Error(notText)
  }
  if (refusedCharacters.test(text)) throw new Error(notText)
  return text.replace(/^\uFEFF/, '').replace(/\r\n?/g, '\n')
}

/** Gives the text back when it has a valid row and not too many lines. */
function checkImportRows(text: string, kind: ImportKind): string {
  const lines = splitBufferLines(text).filter(line => line.trim() !== '')
  if (lines.length > MAX_TABLE_ROWS) throw new Error(ROW_LIMIT_MESSAGE)
  const { rows } = kind === 'stocks' ? parseStockBuffer(text) : parsePartBuffer(text)
  if (rows.length === 0) {
    throw new Error('В файле нет корректных строк. Проверьте длину, количество и разделители.')
  }
  return text
}

/** The text that goes into the paste buffer of the kind; lines with errors stay in it. */
export async function readImportFile(
  file: Pick<File, 'size' | 'arrayBuffer'>,
  kind: ImportKind,
): Promise<string> {
  if (file.size > mostBytes) throw new Error(tooLarge)
  let bytes: ArrayBuffer
  try {
    bytes = await file.arrayBuffer()
  } catch {
    throw new Error('Не удалось прочитать файл.')
  }
  return checkImportRows(decodeImportText(new Uint8Array(bytes)), kind)
}
