import type { Capital, MapGuide, SettlementPlace } from '@marlox/climate-selector'
import { mapProjection } from '@marlox/reference-assets/map-plane'
import type { ViewTransform } from './map-renderer.ts'
import type { Size } from './map-view.ts'

interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

const FONT = '12px system-ui, sans-serif'
const CAPITALS_ZOOM = 2.5

/** Draws the guide lines of a map: dashed on a white ground, with a label above the first point. */
export function drawGuides(
  context: CanvasRenderingContext2D,
  guides: readonly MapGuide[],
  view: ViewTransform,
): void {
  for (const { points, label } of guides) {
    const line = points.map(([longitude, latitude]) => onScreen(longitude, latitude, view))
    const [first, last] = [line[0], line.at(-1)]
    if (line.length < 2 || !first || !last) continue
    const path = new Path2D()
    for (const { x, y } of line) path.lineTo(x, y)
    stroke(context, path, 'rgb(255 255 255 / 90%)', 4, [])
    stroke(context, path, '#43556e', 2, [6, 4])
    if (!label) continue
    context.font = `600 ${FONT}`
    context.textAlign = 'center'
    outlinedText(context, label, (first.x + last.x) / 2, first.y - 7, '#fff', 4, '#30445f')
  }
}

/** Names the chosen place and, from a close view on, the capitals that find room. */
export function drawPlaces(
  context: CanvasRenderingContext2D,
  place: SettlementPlace,
  capitals: readonly Capital[],
  zoom: number,
  view: ViewTransform,
  size: Size,
): void {
  const drawn: Box[] = []
  context.textAlign = 'left'
  if (Number.isFinite(place.latitude) && Number.isFinite(place.longitude)) {
    const at = onScreen(place.longitude!, place.latitude!, view)
    drawLabel(context, place.locality, at, true, drawn, size)
  }
  if (zoom < CAPITALS_ZOOM) return
  for (const { code, name, latitude, longitude } of capitals) {
    if (code && code === place.code) continue
    drawLabel(context, name, onScreen(longitude, latitude, view), false, drawn, size)
  }
}

function drawLabel(
  context: CanvasRenderingContext2D,
  text: string,
  { x, y }: { x: number; y: number },
  emphasised: boolean,
  drawn: Box[],
  { width, height }: Size,
): void {
  if (x < -20 || y < -20 || x > width + 20 || y > height + 20) return
  context.font = `${emphasised ? 600 : 400} ${FONT}`
  const box = { left: x + 9, top: y - 12, right: x + 15 + context.measureText(text).width, bottom: y + 5 }
  if (!emphasised && drawn.some(other => !isApart(box, other))) return
  drawn.push(box)
  disc(context, x, y, emphasised ? 7 : 3, '#fff')
  disc(context, x, y, emphasised ? 4.5 : 1.7, emphasised ? '#ba3b2c' : '#384b41')
  outlinedText(context, text, x + 10, y + 3, 'rgb(255 255 255 / 95%)', 3, '#24372e')
}

function isApart(a: Box, b: Box): boolean {
  return a.left >= b.right + 8 || b.left >= a.right + 8 || a.top >= b.bottom + 5 || b.top >= a.bottom + 5
}

function onScreen(longitude: number, latitude: number, { s, x, y }: ViewTransform) {
  const [planeX, planeY] = mapProjection(longitude, latitude)
  return { x: planeX * s + x, y: planeY * s + y }
}

function stroke(
  context: CanvasRenderingContext2D,
  path: Path2D,
  color: string,
  width: number,
  dash: number[],
) {
  context.strokeStyle = color
  context.lineWidth = width
  context.setLineDash(dash)
  context.stroke(path)
  context.setLineDash([])
}

function disc(context: CanvasRenderingContext2D, x: number, y: number, radius: number, color: string) {
  context.fillStyle = color
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.fill()
}

function outlinedText(
  context: CanvasRenderingContext2D,
  text: string,
  x: number,
  y: number,
  outline: string,
  width: number,
  fill: string,
) {
  context.lineJoin = 'round'
  context.strokeStyle = outline
  context.lineWidth = width
  context.strokeText(text, x, y)
  context.fillStyle = fill
  context.fillText(text, x, y)
}
