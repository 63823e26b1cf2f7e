import { parsePartBuffer, parseStockBuffer } from '@marlox/cutting-core'
import type { TableKind } from '../../model/order.ts'
import { assertLineLimit } from './add-buffer-rows.ts'

const MOST_BYTES = 2 * 1024 * 1024
const TOO_LARGE = 'Размер файла не должен превышать 2 МиБ.'
const NOT_TEXT = 'Файл должен содержать текстовые строки заготовок или деталей.'

// biome-ignore lint/suspicious/noControlCharactersInRegex: control characters tell that a file is no text
const REFUSED_CHARACTERS = /[\u0000-\u0008\u000B\u000C\u000E-\u001F\uFFFD]/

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
  if (bytes.length > MOST_BYTES) throw new Error(TOO_LARGE)
  let text: string
  try {
    text = decodeBytes(bytes)
  } catch {
    throw new Error(NOT_TEXT)
  }
  if (REFUSED_CHARACTERS.test(text)) throw new Error(NOT_TEXT)
  return text.replace(/^\uFEFF/, '').replace(/\r\n?/g, '\n')
}

/** Gives the text back when it has a valid row and not too many lines. */
function checkImportRows(text: string, kind: TableKind): string {
  assertLineLimit(text)
  const { rows } = kind === 'stocks' ? parseStockBuffer(text) : parsePartBuffer(text)
  if (rows.length === 0) {
    throw new Error('В файле нет корректных строк. Проверьте длину, количество и разделители.')
  }
  return text
}

/** The text that goes into the paste buffer of the kind; lines with errors stay in it. */
export async function readImportFile(
  file: Pick<File, 'size' | 'arrayBuffer'>,
  kind: TableKind,
): Promise<string> {
  if (file.size > MOST_BYTES) throw new Error(TOO_LARGE)
  let bytes: ArrayBuffer
  try {
    bytes = await file.arrayBuffer()
  } catch {
    throw new Error('Не удалось прочитать файл.')
  }
  return checkImportRows(decodeImportText(new Uint8Array(bytes)), kind)
}
