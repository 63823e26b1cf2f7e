export type ResistanceTone = 'muted' | 'pass' | 'warning' | 'risk'

/** How a construction's resistance stands to its requirements, all in m²·°C/W. Only what is `certain` passes. */
export function resistanceTone(
  actual: number,
  sanitary: number,
  required: number,
  certain = actual,
): ResistanceTone {
  if (![actual, sanitary, required].every(Number.isFinite) || sanitary <= 0 || required <= 0) return 'muted'
  if (actual < sanitary) return 'risk'
  return certain >= required ? 'pass' : 'warning'
}
