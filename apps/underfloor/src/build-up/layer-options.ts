// The choices of the build-up rows. The empty value stands for a layer that the floor lacks.
import { formatUpTo } from '@marlox/ui'
import {
  COVERING_OPTIONS,
  COVERINGS,
  type CoveringKind,
  type FloorCovering,
  INSULATIONS,
  kindsOf,
  SCREEDS,
  SLABS,
} from '@marlox/underfloor-core'

export const SCREED_OPTIONS = kindsOf(SCREEDS).map(value => ({ value, label: SCREEDS[value].label }))

export const INSULATION_OPTIONS = [
  { value: '' as const, label: 'Без утеплителя' },
  ...kindsOf(INSULATIONS).map(value => ({ value, label: INSULATIONS[value].shortLabel })),
]

export const SLAB_OPTIONS = [
  { value: '' as const, label: 'Без перекрытия' },
  ...kindsOf(SLABS).map(value => ({ value, label: SLABS[value].label })),
]

export const LOWER_MEDIUM_OPTIONS = [
  { value: 'air', label: 'Воздух' },
  { value: 'ground', label: 'Грунт' },
] as const

export function coveringLabel({ kind, thicknessMm }: FloorCovering): string {
  return `${COVERINGS[kind].label} ${formatUpTo(thicknessMm, 3)} мм`
}

export function coveringValue(covering?: FloorCovering): string {
  return covering ? `${covering.kind}:${covering.thicknessMm}` : ''
}

export function coveringOfValue(value: string): FloorCovering | undefined {
  const [kind, thickness] = value.split(':')
  return kind ? { kind: kind as CoveringKind, thicknessMm: Number(thickness) } : undefined
}

/** A stored covering that is not on offer stays in the list for as long as it is chosen. */
export function coveringOptions(current?: FloorCovering) {
  const offered = COVERING_OPTIONS.map(covering => ({
    value: coveringValue(covering),
    label: coveringLabel(covering),
  }))
  const value = coveringValue(current)
  const isStoredOnly = current && !offered.some(option => option.value === value)
  const stored = isStoredOnly ? [{ value, label: `${coveringLabel(current)} (сохранено)` }] : []
  return [{ value: '', label: 'Без покрытия' }, ...stored, ...offered]
}
