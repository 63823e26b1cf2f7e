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

/** What is known of the temperature and the vapour pressure at the two faces of a layer. */
interface Faces {
  innerC?: number
  outerC?: number
  innerPa?: number
  outerPa?: number
}

function facesOf(result: LayerResult | undefined, innerPa: number | undefined): Faces {
  const innerC = result?.temperatureInsideC
  const outerC = result?.temperatureOutsideC
  const outerPa = result?.vaporPressureOutsidePa
  if (result?.excludedFromThermalCalculation !== false || !isKnown(innerC) || !isKnown(outerC)) return {}
  return isKnown(innerPa) && isKnown(outerPa) ? { innerC, outerC, innerPa, outerPa } : { innerC, outerC }
}

const BOTH_FACES = [0, 1]

/** Shares of a layer's thickness: even steps, and where the air is nearest to saturation. */
function evenShares(steps: number, { innerC, outerC, innerPa, outerPa }: Faces): number[] {
  const shares = new Set(Array.from({ length: steps + 1 }, (_, step) => step / steps))
  const tangency = innerPa === undefined ? undefined : tangencyPoint(innerC!, outerC!, innerPa, outerPa!)
  if (tangency !== undefined) shares.add(tangency)
  return [...shares].sort((a, b) => a - b)
}

/** The curves through one layer, linear from face to face. */
function layerCurve(layer: EnvelopeLayer, startMm: number, faces: Faces, shares = BOTH_FACES) {
  return shares.map(share =>
    envelopeProfilePoint(
      startMm + soundThickness(layer) * share,
      layer.id,
      layer.name,
      between(faces.innerC, faces.outerC, share),
      between(faces.innerPa, faces.outerPa, share),
    ),
  )
}

/** The curves before the saturation crossings are added. */
function sectionPoints(
  { insideTemperatureC, insideHumidityPct, outsideTemperatureC }: EnvelopeInput,
  layers: EnvelopeLayer[],
  result: EnvelopeResult,
  steps: number,
): EnvelopeProfilePoint[] {
  const results = new Map<string, LayerResult>(result.layers.map(layer => [layer.layerId, layer]))
  const points: EnvelopeProfilePoint[] = []
  // Vapour pressure at the inner face of the layer at hand; once lost it stays unknown.
  let innerPa: number | undefined =
    isKnown(insideTemperatureC) && isKnown(insideHumidityPct)
      ? (saturationPressure(insideTemperatureC) * insideHumidityPct) / 100
      : undefined
  let distance = 0
  let outside = false

  for (const layer of layers) {
    const found = results.get(layer.id)
    const thickness = soundThickness(layer)
    if (outside) {
      for (const point of layerCurve(layer, distance, {}))
        points.push({ ...point, excludedFromCalculation: true })
    } else if (layer.kind === 'ventilated-gap') {
      const gapPa = isKnown(found?.vaporPressureOutsidePa) ? found.vaporPressureOutsidePa : undefined
      const air = { innerC: outsideTemperatureC, outerC: outsideTemperatureC, innerPa: gapPa, outerPa: gapPa }
      points.push(...layerCurve(layer, distance, air))
      outside = true
    } else {
      const faces = facesOf(found, innerPa)
      const shares = thickness === 0 ? BOTH_FACES : evenShares(steps, faces)
      const curve = layerCurve(layer, distance, faces, shares)
      // Its inner face stands there as the outer one of the layer before it, unless it is a film: a step in one place.
      points.push(...(points.length > 0 && thickness > 0 ? curve.slice(1) : curve))
      innerPa = faces.outerPa
    }
    distance += thickness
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
