import { expect, test } from 'vitest'
import { readImportFile } from './file-import.ts'

const read = (content: BlobPart, kind: 'stocks' | 'parts' = 'stocks') =>
  readImportFile(new File([content], 'order.csv'), kind)

const cyrillic1251 = (text: string) =>
  Uint8Array.from(text, letter => {
    const code = letter.charCodeAt(0)
    return code < 128 ? code : code - 0x410 + 0xc0
  })

function utf16(text: string, bigEndian: boolean): Uint8Array<ArrayBuffer> {
  const view = new DataView(new ArrayBuffer(text.length * 2))
  for (let index = 0; index < text.length; index++)
    view.setUint16(index * 2, text.charCodeAt(index), !bigEndian)
  return new Uint8Array(view.buffer)
}

const text = '6000;5;Доска\n3000;0;Брус\n'
const windows = text.replaceAll('\n', '\r\n')

test.each<[string, BlobPart]>([
  ['UTF-8', windows],
  ['UTF-8 with its mark', `\uFEFF${text}`],
  ['UTF-16, low byte first', utf16(`\uFEFF${windows}`, false)],
  ['UTF-16, high byte first', utf16(`\uFEFF${windows}`, true)],
  ['Windows-1251 with CR line ends', cyrillic1251(text.replaceAll('\n', '\r'))],
])('%s gives the same text', async (_, content) => {
  expect(await read(content)).toBe(text)
})

const notText = 'Файл должен содержать текстовые строки заготовок или деталей.'
const noRows = 'В файле нет корректных строк. Проверьте длину, количество и разделители.'

test.each<[string, BlobPart, string]>([
  ['UTF-16 without its mark', utf16(text, false), notText],
  ['a file with a NUL', '6000 5\u0000', notText],
  ['a file with a form feed', '6000 5\f', notText],
  ['half a character', new Uint8Array([0xff, 0xfe, 0x36]), notText],
  ['a file without a valid line', '6000\nдоска 5', noRows],
  ['1001 lines', '6000 5\n\n'.repeat(1001), 'В таблице допускается не более 1000 заполненных строк.'],
  ['a file over the limit', new Uint8Array(2_097_153), 'Размер файла не должен превышать 2 МиБ.'],
])('%s is refused', async (_, content, message) => {
  await expect(read(content)).rejects.toThrow(message)
})

test('a file at the limit is read; lines with errors stay in it', async () => {
  const content = `6000 5\nошибка${' '.repeat(2_097_152 - 7 - 12)}`
  expect(await read(content)).toHaveLength(2_097_152 - 6)
})

test('a file that cannot be read is told from an unsound one', async () => {
  const file = { size: 10, arrayBuffer: () => Promise.reject(new DOMException('gone', 'NotFoundError')) }
  await expect(readImportFile(file, 'parts')).rejects.toThrow('Не удалось прочитать файл.')
})
