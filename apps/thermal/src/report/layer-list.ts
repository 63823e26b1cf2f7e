import { formatFixed, formatGiven } from '@marlox/ui'
import { truncateText } from '../texts/numbers.ts'
import { ownLayerValues } from './own-values.ts'
import type { ReportModel } from './report-model.ts'
import { rule, tableGround, text } from './svg.ts'

const LEFT = 24
const TOP = 102
const WIDTH = 177
const HEIGHT = 69
const SHOWN_LAYERS = 12

/** The first layers of the construction with their figures, switched-off ones included. */
export function layerList(model: ReportModel): string[] {
  const { input, result } = model
  const layers = input.layers.slice(0, SHOWN_LAYERS)
  const pitch = Math.min(8.5, HEIGHT / Math.max(2, layers.length + 1))
  const size = Math.max(1.85, Math.min(2.55, 0.36 * pitch))
  const baseline = (row: number) => TOP + (row + 0.67) * pitch
  const header = (x: number, title: string) => text(x, baseline(0), size, title, { style: 'bold' })

  const rows = layers.flatMap((layer, index) => {
    const row = index + 1
    const found = result.layers.find(({ layerId }) => layerId === layer.id)
    const name = truncateText(layer.name, 52)
    const own = ownLayerValues(model, layer)
    // The values that the user gave take a line of their own under the others.
    const y = baseline(row) - (own ? 0.2 * pitch : 0)
    const figure = (x: number, end: number, value: string) =>
      text(x, y, size, value, { style: 'mono', room: end - x })
    return [
      rule(LEFT, TOP + row * pitch, LEFT + WIDTH, TOP + row * pitch),
      figure(26, 33, String(row).padStart(2, '0')),
      text(34, y, size, layer.enabled ? name : `${name} · отключён`, { room: 97 }),
      figure(133, 149, formatGiven(layer.thicknessMm)),
      figure(151, 169, formatFixed(found?.thermalResistance, 3)),
      figure(171, 188, formatFixed(found?.vaporResistance, 3)),
      figure(190, 200, formatFixed(found?.massPerAreaKgM2, 1)),
      ...(own ? [text(34, y + 0.4 * pitch, 0.85 * size, own, { style: 'amber', room: 166 })] : []),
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
    ...rows,
    ...(input.layers.length > SHOWN_LAYERS
      ? [text(27, 176, 2.4, restNote(model), { style: 'muted', room: 171 })]
      : []),
  ]
}

function restNote(model: ReportModel): string {
  const changed = model.input.layers.flatMap((layer, index) =>
    index >= SHOWN_LAYERS && ownLayerValues(model, layer) ? [index + 1] : [],
  )
  const note = 'Полный состав приведён на дополнительных листах.'
  return changed.length > 0 ? `${note} Значения пользователя есть и в слоях: ${changed.join(', ')}.` : note
}
