import { type SectionProfilePoint, temperatureRange } from '@marlox/underfloor-core'
import { type PipeRow, SECTION_GEOMETRY } from './section-geometry.ts'

const FLAT_WITHIN_C = 1e-6
const ON_AXIS_WITHIN_MM = 1e-6

/** At any place of the floor: the profile of one spacing, mirrored about both axes without end. */
export function surfaceTemperatureAt(profile: SectionProfilePoint[], xMm: number, spacingMm: number): number {
  const period = 2 * spacingMm
  const inPeriod = ((xMm % period) + period) % period
  const inSpacing = inPeriod <= spacingMm ? inPeriod : period - inPeriod
  let low = 0
  let high = profile.length - 1
  while (high - low > 1) {
    const middle = Math.floor((low + high) / 2)
    if (profile[middle]!.xMm <= inSpacing) low = middle
    else high = middle
  }
  const [from, to] = [profile[low]!, profile[high]!]
  return (
    from.temperatureC + ((to.temperatureC - from.temperatureC) * (inSpacing - from.xMm)) / (to.xMm - from.xMm)
  )
}

/** The temperature of the screed's top, stretched from that top (warmest) down to the tops of the pipes (coldest). */
export function screedCurve(
  screedProfile: SectionProfilePoint[],
  { spacingMm, marginMm, pipeTopY, xOf }: PipeRow,
) {
  const { surfaceY } = SECTION_GEOMETRY
  const { lowestC, highestC } = temperatureRange(screedProfile)
  const yAt = (xMm: number) => {
    if (highestC - lowestC < FLAT_WITHIN_C) return surfaceY
    const level = (highestC - surfaceTemperatureAt(screedProfile, xMm, spacingMm)) / (highestC - lowestC)
    return surfaceY + Math.min(1, Math.max(0, level)) * (pipeTopY - surfaceY)
  }

  const period = 2 * spacingMm
  const [leftEdge, rightEdge] = [-marginMm, period + marginMm]
  const images = screedProfile
    .flatMap(({ xMm }) => [-1, 0, 1].flatMap(turn => [period * turn + xMm, period * (turn + 1) - xMm]))
    .filter(xMm => xMm > leftEdge && xMm < rightEdge)
  const positions = [...new Set([leftEdge, ...images, rightEdge])].sort((first, second) => first - second)
  return { points: positions.map(xMm => `${xOf(xMm)},${yAt(xMm)}`).join(' '), yAt }
}

/** The coldest place between the pipes and its mirror image; none when that is on an axis or the floor is even. */
export function coldZoneMarkers(profile: SectionProfilePoint[], spacingMm: number): SectionProfilePoint[] {
  if (profile.length < 3) return []
  const { lowestC, highestC } = temperatureRange(profile)
  const coldest = profile.find(point => point.temperatureC === lowestC)!
  const isOnAxis = coldest.xMm <= ON_AXIS_WITHIN_MM || coldest.xMm >= spacingMm - ON_AXIS_WITHIN_MM
  if (isOnAxis || highestC - lowestC < FLAT_WITHIN_C) return []
  return [coldest, { xMm: 2 * spacingMm - coldest.xMm, temperatureC: lowestC }]
}
