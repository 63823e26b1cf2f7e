export interface ExportedFile {
  fileName: string
  mediaType: string
  bytes: Uint8Array<ArrayBuffer>
}

/** A project's name as the stem of a file name. */
export function safeFileName(name: string): string {
  return name.replace(/[\\/:*?"<>|]+/g, '-').trim() || 'vent-project'
}
