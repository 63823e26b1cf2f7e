import * as z from 'zod/mini'
import { CloudProjectError } from '../cloud-project-error.ts'

export const MAX_PROJECT_JSON_BYTES = 12 * 1024 * 1024

const projectFile = z.object({
  schemaVersion: z.literal('1.0'),
  id: z.string(),
  name: z.string(),
  nodes: z.instanceof(Array),
  segments: z.instanceof(Array),
})

/** What the library knows of the studio's document; all the rest is stored as it comes. */
export type ProjectFile = z.infer<typeof projectFile>

export function checkProjectFile(value: unknown): asserts value is ProjectFile {
  if (!projectFile.safeParse(value).success) {
    throw new CloudProjectError(422, 'Файл проекта не соответствует схеме ProjectFile v1.')
  }
}

export function projectTooLarge(): CloudProjectError {
  return new CloudProjectError(413, 'Размер схемы проекта превышает 12 МБ. Подложки сохраняются отдельно.')
}

export function documentBytes(project: ProjectFile): Uint8Array<ArrayBuffer> {
  const bytes = new TextEncoder().encode(JSON.stringify(project))
  if (bytes.length > MAX_PROJECT_JSON_BYTES) throw projectTooLarge()
  return bytes
}

export async function sha256Hex(bytes: Uint8Array<ArrayBuffer>): Promise<string> {
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes))
  return Array.from(digest, byte => byte.toString(16).padStart(2, '0')).join('')
}

export function gzipBytes(bytes: Uint8Array<ArrayBuffer>): Promise<ArrayBuffer> {
  return new Response(new Response(bytes).body!.pipeThrough(new CompressionStream('gzip'))).arrayBuffer()
}

export function gunzipText(bytes: ReadableStream): Promise<string> {
  return new Response(bytes.pipeThrough(new DecompressionStream('gzip'))).text()
}
