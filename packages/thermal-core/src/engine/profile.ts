import type {
  CondensationZone,
  EnvelopeInput,
  EnvelopeLayer,
  EnvelopeProfile,
  EnvelopeProfilePoint,
  EnvelopeResult,
  LayerResult,
} from '../types.ts'
import { soundThickness } from './section.ts'
import { saturationPressure, tangencyPoint } from './vapor.ts'

const isKnown = (value: number | undefined): value is number => Number.isFinite(value)

export function envelopeProfilePoint(
  distanceMm: number,
  layerId: string,
  layerName: string,
  temperatureC?: number,
  vaporPressurePa?: number,
): EnvelopeProfilePoint {
  const saturationPressurePa = isKnown(temperatureC) ? saturationPressure(temperatureC) : undefined
  const saturationRatioPct =
    isKnown(vaporPressurePa) && isKnown(saturationPressurePa) && saturationPressurePa > 0
      ? (vaporPressurePa / saturationPressurePa) * 100
      : undefined
  return {
    distanceMm,
    layerId,
    layerName,
    temperatureC,
    vaporPressurePa,
    saturationPressurePa,
    relativeHumidityPct:
      saturationRatioPct === undefined ? undefined : Math.min(100, Math.max(0, saturationRatioPct)),
    saturationRatioPct,
  }
}

/** How far the vapour pressure stands above saturation, %. */
function saturationExcess(point: EnvelopeProfilePoint): number | undefined {
  return isKnown(point.saturationRatioPct) ? point.saturationRatioPct - 100 : undefined
}

function between(from: number | undefined, to: number | undefined, share: number): number | undefined {
  return from === undefined || to === undefined ? undefined : from + (to - from) * share
}

/** The point between two others where the vapour pressure is exactly saturation. */
export function saturationCrossing(
  first: EnvelopeProfilePoint,
  second: EnvelopeProfilePoint,
): EnvelopeProfilePoint | undefined {
  const from = saturationExcess(first)
  const to = saturationExcess(second)
  if (from === undefined || to === undefined || from === 0 || to === 0 || from * to > 0) return undefined
  const pointAt = (share: number) =>
    envelopeProfilePoint(
      first.distanceMm + (second.distanceMm - first.distanceMm) * share,
      second.layerId,
      second.layerName || first.layerName,
      between(first.temperatureC, second.temperatureC, share),
      between(first.vaporPressurePa, second.vaporPressurePa, share),
    )
  let lower = 0
  let upper = 1
  for (let step = 0; step < 18; step++) {
    const middle = (lower + upper) / 2
    if (from * saturationExcess(pointAt(middle))! <= 0) upper = middle
    else lower = middle
  }
  return pointAt((lower + upper) / 2)
}

/** Positions in a layer, its outer face last. */
function layerFractions(steps: number, tangency: number | undefined): number[] {
  const fractions = new Set<number>()
  for (let step = 1; step <= steps; step++) fractions.add(step / steps)
  if (tangency !== undefined) fractions.add(tangency)
  return [...fractions].sort((a, b) => a - b)
}

/** The curves before the saturation crossings are added. */
function sectionPoints(
  input: EnvelopeInput,
  layers: EnvelopeLayer[],
  result: EnvelopeResult,
  steps: number,
): EnvelopeProfilePoint[] {
  const results = new Map<string, LayerResult>(result.layers.map(layer => [layer.layerId, layer]))
  const points: EnvelopeProfilePoint[] = []
  const { insideTemperatureC, insideHumidityPct, outsideTemperatureC } = input
  // Vapour pressure at the inner face of the layer at hand; once lost it stays unknown.
  let innerPa: number | undefined =
    isKnown(insideTemperatureC) && isKnown(insideHumidityPct)
      ? (saturationPressure(insideTemperatureC) * insideHumidityPct) / 100
      : undefined
  let distance = 0
  let outside = false

  for (const layer of layers) {
    const { id, name, kind } = layer
    const thickness = soundThickness(layer)
    const found = results.get(id)
    const outerPa = isKnown(found?.vaporPressureOutsidePa) ? found.vaporPressureOutsidePa : undefined
    const start = distance
    distance += thickness
    if (outside) {
      for (const at of [start, distance])
        points.push({ ...envelopeProfilePoint(at, id, name), excludedFromCalculation: true })
      continue
    }
    if (kind === 'ventilated-gap') {
      for (const at of [start, distance])
        points.push(envelopeProfilePoint(at, id, name, outsideTemperatureC, outerPa))
      outside = true
      continue
    }

    const innerC = found?.temperatureInsideC
    const outerC = found?.temperatureOutsideC
    const hasTemperature =
      found?.excludedFromThermalCalculation === false && isKnown(innerC) && isKnown(outerC)
    const hasVapor = hasTemperature && isKnown(innerPa) && outerPa !== undefined
    const pointAt = (share: number) =>
      envelopeProfilePoint(
        start + thickness * share,
        id,
        name,
        hasTemperature ? between(innerC, outerC, share) : undefined,
        hasVapor ? between(innerPa, outerPa, share) : undefined,
      )
    if (points.length === 0 || thickness === 0) points.push(pointAt(0))
    if (thickness === 0) points.push(pointAt(1))
    else {
      const tangency = hasVapor ? tangencyPoint(innerC, outerC, innerPa!, outerPa) : undefined
      for (const share of layerFractions(steps, tangency)) points.push(pointAt(share))
    }
    innerPa = hasVapor ? outerPa : undefined
  }
  return points
}

/** Stretches where the vapour pressure exceeds saturation. */
function condensationZones(points: EnvelopeProfilePoint[]): CondensationZone[] {
  const zones: CondensationZone[] = []
  for (let index = 1; index < points.length; index++) {
    const first = points[index - 1]!
    const second = points[index]!
    const firstRatio = first.saturationRatioPct
    const secondRatio = second.saturationRatioPct
    if (!isKnown(firstRatio) || !isKnown(secondRatio) || Math.max(firstRatio, secondRatio) <= 100) continue
    const crossing = saturationCrossing(first, second)
    const fromMm = firstRatio > 100 ? first.distanceMm : (crossing ?? second).distanceMm
    const toMm = secondRatio > 100 ? second.distanceMm : (crossing ?? first).distanceMm
    if (toMm <= fromMm) continue
    const last = zones.at(-1)
    if (last && Math.abs(last.toMm - fromMm) < 0.001) last.toMm = toMm
    else zones.push({ fromMm, toMm })
  }
  return zones
}

/** Temperature, vapour pressure and humidity through the thickness, for the design air of the result. */
export function buildEnvelopeProfile(
  input: EnvelopeInput,
  result: EnvelopeResult,
  pointsPerLayer = 100,
): EnvelopeProfile {
  const layers = input.layers.filter(layer => layer.enabled)
  const steps = Math.max(2, Math.floor(pointsPerLayer))
  const sectionOnly = sectionPoints(input, layers, result, steps)
  const points = sectionOnly.flatMap((point, index) => {
    const crossing = index > 0 ? saturationCrossing(sectionOnly[index - 1]!, point) : undefined
    return crossing ? [crossing, point] : [point]
  })
  return {
    points,
    condensationZones: condensationZones(sectionOnly),
    totalThicknessMm: layers.reduce((sum, layer) => sum + soundThickness(layer), 0),
    hasTemperature: points.some(point => isKnown(point.temperatureC)),
    // The air of a ventilated gap alone is no section.
    hasMoisture:
      points.length > 0 &&
      layers[0]?.kind !== 'ventilated-gap' &&
      points.every(point => point.excludedFromCalculation || point.relativeHumidityPct !== undefined),
  }
}
