/**
 * Turns milliseconds into clock text, dropping fractions of a second and adding hours only when
 * there are any.
 */
const twoDigits = (value: number) => String(value).padStart(2, '0')

/** 01:15, and from an hour on 1:02:03. */
export function formatDuration(ms: number): string {
  const seconds = Math.floor(ms / 1000)
  const hours = Math.floor(seconds / 3600)
  const clock = `${twoDigits(Math.floor(seconds / 60) % 60)}:${twoDigits(seconds % 60)}`
  return hours > 0 ? `${hours}:${clock}` : clock
}
