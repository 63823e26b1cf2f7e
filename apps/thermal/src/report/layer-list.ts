import type { EnvelopeLayer } from '@marlox/thermal-core'
import { formatFixed, formatGiven } from '@marlox/ui'
import { truncateText } from '../texts/numbers.ts'
import { makeUp } from './make-up.ts'
import { ownLayerValues } from './own-values.ts'
import type { ReportModel } from './report-model.ts'
import { rule, tableGround, text } from './svg.ts'

const LEFT = 24
const TOP = 102
const WIDTH = 177
const HEIGHT = 69

/** In rows, the header's among them: more of them would be too small to read. */
const MOST_ROWS = 13
/** From one line to the next in a layer's row. The first two share the height of one. */
const LINE = 0.4

interface Row {
  layer: EnvelopeLayer
  /** Under its name and figures. */
  notes: { line: string; style: 'muted' | 'amber' }[]
  /** Below the list's top edge, in rows. */
  top: number
}

/** The first layers of the construction with their figures and make-up, switched-off ones included. */
export function layerList(model: ReportModel): string[] {
  const { input, result } = model
  const { rows, end } = fittingRows(model)
  const pitch = Math.min(8.5, HEIGHT / Math.max(2, end))
  const size = Math.max(1.85, Math.min(2.55, 0.36 * pitch))
  const baseline = (row: number) => TOP + (row + 0.67) * pitch
  const header = (x: number, title: string) => text(x, baseline(0), size, title, { style: 'bold' })

  const lines = rows.flatMap(({ layer, notes, top }, index) => {
    const found = result.layers.find(({ layerId }) => layerId === layer.id)
    const name = truncateText(layer.name, 52)
    const y = baseline(top) - (notes.length > 0 ? 0.2 * pitch : 0)
    const figure = (x: number, end: number, value: string) =>
      text(x, y, size, value, { style: 'mono', room: end - x })
    return [
      rule(LEFT, TOP + top * pitch, LEFT + WIDTH, TOP + top * pitch),
      figure(26, 33, String(index + 1).padStart(2, '0')),
      text(34, y, size, layer.enabled ? name : `${name} · отключён`, { room: 97 }),
      figure(133, 149, formatGiven(layer.thicknessMm)),
      figure(151, 169, formatFixed(found?.thermalResistance, 3)),
      figure(171, 188, formatFixed(found?.vaporResistance, 3)),
      figure(190, 200, formatFixed(found?.massPerAreaKgM2, 1)),
      ...notes.map(({ line, style }, index) =>
        text(34, y + (index + 1) * LINE * pitch, 0.85 * size, line, { style, room: 166 }),
      ),
    ]
  })

  return [
    ...tableGround(LEFT, TOP, WIDTH, HEIGHT, pitch),
    header(26, '№'),
    header(34, 'Материал'),
    header(133, 'δ, мм'),
    header(151, 'R'),
    header(171, 'Rп'),
    header(190, 'm'),
    ...lines,
    ...(input.layers.length > rows.length
      ? [text(27, 176, 2.4, restNote(model, rows.length), { style: 'muted', room: 171 })]
      : []),
  ]
}

function fittingRows(model: ReportModel): { rows: Row[]; end: number } {
  const rows: Row[] = []
  let end = 1
  for (const layer of model.input.layers) {
    const own = ownLayerValues(model, layer)
    const notes: Row['notes'] = [
      ...makeUp(layer, model.input.operationCondition).map(line => ({ line, style: 'muted' }) as const),
      ...(own ? [{ line: own, style: 'amber' } as const] : []),
    ]
    const height = 1 + LINE * Math.max(0, notes.length - 1)
    if (end + height > MOST_ROWS) break
    rows.push({ layer, notes, top: end })
    end += height
  }
  return { rows, end }
}

function restNote(model: ReportModel, shown: number): string {
  const changed = model.input.layers.flatMap((layer, index) =>
    index >= shown && ownLayerValues(model, layer) ? [index + 1] : [],
  )
  const note = 'Полный состав приведён на дополнительных листах.'
  return changed.length > 0 ? `${note} Значения пользователя есть и в слоях: ${changed.join(', ')}.` : note
}
