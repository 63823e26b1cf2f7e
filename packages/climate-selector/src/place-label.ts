import type { SettlementPlace } from './types.ts'

/** Second line of a place in a list, with its coordinates when the list holds a namesake nearby. */
export function placeLabel(place: SettlementPlace, options: readonly SettlementPlace[]): string {
  const namesakes = options.filter(
    other =>
      other.locality === place.locality && other.region === place.region && other.district === place.district,
  )
  const { latitude, longitude } = place
  const position =
    namesakes.length > 1 && Number.isFinite(latitude) && Number.isFinite(longitude)
      ? `${latitude!.toFixed(5)}°, ${longitude!.toFixed(5)}°`
      : ''
  return [place.region || 'Регион не указан в источнике', place.district, position]
    .filter(Boolean)
    .join(' · ')
}
