import { type ProjectFile, safeFileName } from '@marlox/ventilation-core'
import { withCloudUnderlays } from './cloud-library.ts'
import { saveBlobAs } from './downloads.ts'

export function saveProjectFile(project: ProjectFile): void {
  saveBlobAs({
    fileName: `${safeFileName(project.name)}.vent.json`,
    mediaType: 'application/json',
    bytes: new TextEncoder().encode(JSON.stringify(project, null, 2)),
  })
}

/** The document of a file with all its pictures. Whether it is a project is for the store to say. */
export async function readProjectFile(file: Blob): Promise<unknown> {
  return withCloudUnderlays(JSON.parse(await file.text()))
}
