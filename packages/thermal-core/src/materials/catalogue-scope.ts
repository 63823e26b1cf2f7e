export type CatalogueScope = 'all' | 'structural' | 'wood'

/** Whether an entry of the material picker may be offered for the purpose at hand. */
export function catalogueScope(
  entry: { type: 'material' | 'assembly' | 'special'; membrane?: unknown; group: string },
  scope: CatalogueScope,
): boolean {
  if (scope === 'all') return true
  if (entry.type !== 'material' || entry.membrane !== undefined) return false
  return scope === 'structural' || entry.group === 'Древесина'
}
