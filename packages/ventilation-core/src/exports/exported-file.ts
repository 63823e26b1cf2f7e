export interface ExportedFile {
  fileName: string
  mediaType: string
  bytes: Uint8Array<ArrayBuffer>
}

/** A name as the stem of a file name. */
export function safeFileName(name: string, fallback = 'vent-project'): string {
  return name.replace(/[\\/:*?"<>|]+/g, '-').trim() || fallback
}
