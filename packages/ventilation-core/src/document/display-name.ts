/** Enough of a UUID to tell objects apart on the screen and on paper. */
export function shortId(id: string): string {
  return id.slice(0, 8)
}

export function displayName({ id, name }: { id: string; name?: string }): string {
  return name || shortId(id)
}
