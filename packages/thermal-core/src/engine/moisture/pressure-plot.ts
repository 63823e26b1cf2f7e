import type { EnvelopeProfile, EnvelopeProfilePoint, PressurePlot } from '../../types.ts'

/** In the coordinates of the section diagram, y downward. */
export const pressurePlotBox = { x: 115, y: 72, width: 570, height: 188 } as const

/** A point of a polyline. A curve has a thousand of them, and digits that nobody can see are slow to write and read. */
export function plotPoint(x: number, y: number): string {
  return `${Math.round(x * 100) / 100},${Math.round(y * 100) / 100}`
}

function roundStep(least: number): number {
  const decade = 10 ** Math.floor(Math.log10(least))
  return decade * ([1, 2, 2.5, 5].find(factor => decade * factor >= least) ?? 10)
}

/** The pressure curves scaled into the plot box; nothing when the profile lacks usable pressures. */
export function buildPressurePlot(
  profile: EnvelopeProfile,
): (PressurePlot & { toY: (pressurePa: number) => number }) | undefined {
  const { totalThicknessMm } = profile
  if (!profile.hasMoisture || !(totalThicknessMm > 0)) return undefined
  const points = profile.points.filter(point => !point.excludedFromCalculation)
  const isUsable = ({ vaporPressurePa = Number.NaN, saturationPressurePa = Number.NaN }) =>
    vaporPressurePa >= 0 && vaporPressurePa < Infinity && saturationPressurePa > 0
  if (points.length === 0 || !points.every(isUsable)) return undefined

  const top = points.reduce(
    (highest, point) => Math.max(highest, point.vaporPressurePa!, point.saturationPressurePa!),
    1,
  )
  const step = roundStep(top / 4)
  const maximumPa = Math.ceil(top / step) * step
  const { x, y, width, height } = pressurePlotBox
  const toY = (pressurePa: number) => y + (1 - pressurePa / maximumPa) * height
  const polyline = (pressure: (point: EnvelopeProfilePoint) => number) =>
    points
      .map(point => plotPoint(x + (point.distanceMm / totalThicknessMm) * width, toY(pressure(point))))
      .join(' ')
  return {
    maximumPa,
    ticksPa: Array.from({ length: Math.round(maximumPa / step) + 1 }, (_, index) => index * step),
    toY,
    vaporPoints: polyline(point => point.vaporPressurePa!),
    saturationPoints: polyline(point => point.saturationPressurePa!),
  }
}
