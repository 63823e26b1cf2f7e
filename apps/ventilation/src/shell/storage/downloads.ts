import { downloadFile } from '@marlox/ui'
import type { ExportedFile } from '@marlox/ventilation-core'

export function saveBlobAs({ bytes, mediaType, fileName }: ExportedFile): void {
  downloadFile(new Blob([bytes], { type: mediaType }), fileName)
}
