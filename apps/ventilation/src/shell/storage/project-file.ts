import { downloadFile } from '@marlox/ui'
import { type ProjectFile, safeFileName } from '@marlox/ventilation-core'
import { withCloudUnderlays } from './cloud-library.ts'
import type { PlanPictures } from './plan-pictures.ts'

/** Made into one text with their project, the pictures of a few scanned plans would stop the window for seconds. */
export async function saveProjectFile(project: ProjectFile, pictures: PlanPictures): Promise<void> {
  const place = crypto.randomUUID()
  const underlays = project.underlays.map(plan => ({ ...plan, dataUrl: plan.dataUrl && place }))
  const [start = '', ...texts] = JSON.stringify({ ...project, underlays }, null, 2).split(place)
  const parts: BlobPart[] = [start]
  for (const plan of project.underlays)
    if (plan.dataUrl) parts.push(await pictures.jsonText(plan), texts.shift()!)
  downloadFile(new Blob(parts, { type: 'application/json' }), `${safeFileName(project.name)}.vent.json`)
}

/** The document of a file with all its pictures. Whether it is a project is for the store to say. */
export async function readProjectFile(file: Blob): Promise<unknown> {
  return withCloudUnderlays(JSON.parse(await file.text()))
}
