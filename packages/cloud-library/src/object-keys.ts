export function versionObjectKey(ownerId: string, projectId: string, version: number): string {
  return objectKey(ownerId, projectId, `v${String(version).padStart(4, '0')}.json.gz`)
}

export function underlayObjectKey(ownerId: string, projectId: string, underlayId: string): string {
  return objectKey(ownerId, projectId, 'underlays', underlayId)
}

/** Ids are any text. With a slash of its own, one could name the object of another project or user. */
function objectKey(...segments: string[]): string {
  return segments.map(segment => segment.replace(/[%/]/g, encodeURIComponent)).join('/')
}
