import type { EnvelopeProfilePoint } from '@marlox/thermal-core'
import { humidityDepth, layerStretches } from '../results/section-geometry.ts'
import type { ReportModel } from './report-model.ts'
import { element, round } from './svg.ts'

const LEFT = 27
const TOP = 198
const WIDTH = 171
const HEIGHT = 34

const BAND_COLORS = ['#aaa49b', '#c3af8a', '#e4b75f', '#8e9a9c', '#849bac', '#c99677'] as const

function humidityY(humidityPct: number): number {
  return TOP + HEIGHT * humidityDepth(humidityPct)
}

/** The section with temperature, humidity and the zones where water can condense. */
export function sectionChart(model: ReportModel): string[] {
  const { points, condensationZones, totalThicknessMm, hasMoisture } = model.profile
  const distanceX = (distanceMm: number) => LEFT + (WIDTH * distanceMm) / Math.max(1, totalThicknessMm)
  const temperatureY = temperatureScale(model)

  const curve = (
    value: (point: EnvelopeProfilePoint) => number | undefined,
    y: (value: number) => number,
    stroke: Record<string, string | number>,
  ) => {
    const line = points.flatMap(point => {
      const known = value(point)
      return known !== undefined && Number.isFinite(known)
        ? [`${round(distanceX(point.distanceMm))},${round(y(known))}`]
        : []
    })
    return line.length > 0 ? [element('polyline', { points: line.join(' '), fill: 'none', ...stroke })] : []
  }

  return [
    element('rect', { x: LEFT, y: TOP, width: WIDTH, height: HEIGHT, class: 'box' }),
    ...layerBands(model),
    ...condensationZones.map(({ fromMm, toMm }) => {
      const x = distanceX(fromMm)
      return element('rect', {
        x,
        y: TOP,
        width: Math.max(0.5, distanceX(toMm) - x),
        height: HEIGHT,
        fill: '#d9663d',
        'fill-opacity': 0.2,
      })
    }),
    element('line', {
      x1: LEFT,
      y1: humidityY(100),
      x2: LEFT + WIDTH,
      y2: humidityY(100),
      stroke: '#26789f',
      'stroke-width': 0.25,
      'stroke-dasharray': '1 1',
    }),
    ...curve(point => point.temperatureC, temperatureY, { stroke: '#bd7520', 'stroke-width': 0.8 }),
    // The air of a ventilated gap has a humidity even where the layers have none.
    ...curve(point => (hasMoisture ? point.relativeHumidityPct : undefined), humidityY, {
      stroke: '#2377a5',
      'stroke-width': 0.7,
      'stroke-dasharray': '2 1',
    }),
  ]
}

function temperatureScale({ input, profile }: ReportModel): (temperatureC: number) => number {
  let highest = input.insideTemperatureC
  let lowest = input.outsideTemperatureC
  for (const { temperatureC } of profile.points) {
    if (temperatureC === undefined || !Number.isFinite(temperatureC)) continue
    highest = Math.max(highest, temperatureC)
    lowest = Math.min(lowest, temperatureC)
  }
  const topC = highest + 3
  const bottomC = lowest - 3
  return temperatureC => TOP + (HEIGHT * (topC - temperatureC)) / Math.max(1, topC - bottomC)
}

function layerBands({ input }: ReportModel): string[] {
  return layerStretches(input.layers).map(({ from, share }, index) => {
    const color = BAND_COLORS[index % BAND_COLORS.length]
    return element('rect', {
      x: LEFT + WIDTH * from,
      y: TOP,
      width: Math.max(0.35, WIDTH * share),
      height: HEIGHT,
      fill: color,
      'fill-opacity': 0.2,
      stroke: color,
      'stroke-width': 0.2,
    })
  })
}
