import type { ConstructionKind } from '@marlox/thermal-core'

export const CONSTRUCTION_KIND_LABELS: Readonly<Record<ConstructionKind, string>> = {
  wall: 'Наружная стена',
  roof: 'Утеплённая кровля',
  'attic-floor': 'Чердачное перекрытие',
  'floor-over-passage': 'Перекрытие над проездом',
  'floor-over-ventilated-basement': 'Над холодным проветриваемым подвалом',
  'floor-over-unheated-basement-openings': 'Над неотапливаемым подвалом с проёмами',
  'floor-over-unheated-basement-closed': 'Над неотапливаемым подвалом без проёмов',
}
