// The records are those of the ZIP format's application note, section 4.3.

const MAX16 = 0xffff
const MAX32 = 0xffffffff
const PLAIN_VERSION = 20
const ZIP64_VERSION = 45
const UTF8_NAME_FLAG = 0x0800
const STORED = 0
/** 1 January 1980: the archive of the same parts is the same on any day. */
const FIRST_DOS_DATE = 0x0021
const ZIP64_EXTRA_ID = 1

const CRC_TABLE = Uint32Array.from({ length: 256 }, (_, byte) => {
  let crc = byte
  for (let bit = 0; bit < 8; bit++) crc = crc & 1 ? 0xedb88320 ^ (crc >>> 1) : crc >>> 1
  return crc
})

async function crc32(blob: Blob): Promise<number> {
  let crc = MAX32
  for await (const chunk of blob.stream()) {
    for (let index = 0; index < chunk.length; index++)
      crc = CRC_TABLE[(crc ^ chunk[index]!) & 0xff]! ^ (crc >>> 8)
  }
  return ~crc >>> 0
}

/** Little-endian. */
function bytesOf(value: number, length: number): number[] {
  return Array.from({ length }, (_, index) => Math.floor(value / 256 ** index) % 256)
}

// A value too large for its field is written as all ones, which sends the reader to the ZIP64 record.
const u16 = (value: number) => bytesOf(Math.min(value, MAX16), 2)
const u32 = (value: number) => bytesOf(Math.min(value, MAX32), 4)
const u64 = (value: number) => bytesOf(value, 8)

function record(...fields: number[][]): Uint8Array<ArrayBuffer> {
  return Uint8Array.from(fields.flat())
}

/** The two headers of an entry whose local one stands at `offset`. */
export function zipEntryHeaders(fileName: string, size: number, crc: number, offset: number) {
  const name = [...new TextEncoder().encode(fileName)]
  const wideSizes = size >= MAX32 ? [size, size] : []
  const wideValues = offset >= MAX32 ? [...wideSizes, offset] : wideSizes
  const extraField = (values: number[]) =>
    values.length === 0 ? [] : [u16(ZIP64_EXTRA_ID), u16(8 * values.length), ...values.map(u64)].flat()
  const localExtra = extraField(wideSizes)
  const centralExtra = extraField(wideValues)
  const description = (extra: number[]) => [
    u16(extra.length > 0 ? ZIP64_VERSION : PLAIN_VERSION),
    u16(UTF8_NAME_FLAG),
    u16(STORED),
    u16(0),
    u16(FIRST_DOS_DATE),
    u32(crc),
    u32(size),
    u32(size),
    u16(name.length),
    u16(extra.length),
  ]
  // No comment, the first disk, no attributes.
  const unused = [u16(0), u16(0), u16(0), u32(0)]
  return {
    local: record(u32(0x04034b50), ...description(localExtra), name, localExtra),
    central: record(
      u32(0x02014b50),
      u16(ZIP64_VERSION),
      ...description(centralExtra),
      ...unused,
      u32(offset),
      name,
      centralExtra,
    ),
  }
}

/** The records that close an archive whose central directory has this size and offset. */
export function zipDirectoryEnd(entries: number, size: number, offset: number): Uint8Array<ArrayBuffer>[] {
  const end = record(
    u32(0x06054b50),
    u16(0),
    u16(0),
    u16(entries),
    u16(entries),
    u32(size),
    u32(offset),
    u16(0),
  )
  if (entries < MAX16 && size < MAX32 && offset < MAX32) return [end]
  const versions = [u16(ZIP64_VERSION), u16(ZIP64_VERSION)]
  const wideEnd = record(
    u32(0x06064b50),
    u64(44),
    ...versions,
    u32(0),
    u32(0),
    u64(entries),
    u64(entries),
    u64(size),
    u64(offset),
  )
  const locator = record(u32(0x07064b50), u32(0), u64(offset + size), u32(1))
  return [wideEnd, locator, end]
}

/** Stores the files as they are. Their bytes enter the archive by reference, never through one buffer. */
export async function zipPdfs(entries: { name: string; blob: Blob }[]): Promise<Blob> {
  const files: BlobPart[] = []
  const directory: Uint8Array<ArrayBuffer>[] = []
  let offset = 0
  for (const { name, blob } of entries) {
    const { local, central } = zipEntryHeaders(name, blob.size, await crc32(blob), offset)
    files.push(local, blob)
    directory.push(central)
    offset += local.length + blob.size
  }
  const directorySize = directory.reduce((size, header) => size + header.length, 0)
  const end = zipDirectoryEnd(entries.length, directorySize, offset)
  return new Blob([...files, ...directory, ...end], { type: 'application/zip' })
}
