import type { ConstructionKind } from '../types.ts'

/** Names of new constructions. */
export const DEFAULT_CONSTRUCTION_NAMES: Readonly<Record<ConstructionKind, string>> = {
  wall: 'Наружная стена',
  roof: 'Утеплённая кровля',
  'attic-floor': 'Чердачное перекрытие',
  'floor-over-passage': 'Перекрытие над проездом',
  'floor-over-ventilated-basement': 'Перекрытие над проветриваемым подвалом',
  'floor-over-unheated-basement-openings': 'Перекрытие над неотапливаемым подвалом с проёмами',
  'floor-over-unheated-basement-closed': 'Перекрытие над неотапливаемым подвалом без проёмов',
}
