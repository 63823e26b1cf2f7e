import { isCompositeLayer, type LayerKind } from '@marlox/thermal-core'

/** The make-ups that the execution wizard offers, in the order of its tabs. */
export const executionModes = [
  { mode: 'solid', label: 'Однородный' },
  { mode: 'frame', label: 'Каркас' },
  { mode: 'masonry', label: 'Кладка' },
  { mode: 'log', label: 'Бревно' },
] as const

export type ExecutionMode = (typeof executionModes)[number]['mode']

const OTHER_KIND_LABELS: Partial<Record<LayerKind, string>> = {
  'cross-frame': 'Каркас, перекрёстный',
  membrane: 'Мембрана',
  'air-gap': 'Замкнутая прослойка',
  'ventilated-gap': 'Вентилируемая прослойка',
}

/** A layer's kind as rows, buttons and result panels name it. */
export function layerKindLabel(kind: LayerKind): string {
  return executionModes.find(({ mode }) => mode === kind)?.label ?? OTHER_KIND_LABELS[kind] ?? 'Слой'
}

/** A layer's kind as the choice in its parameter card names it. */
export const layerKindNames: Readonly<Record<LayerKind, string>> = {
  solid: 'Однородный',
  heterogeneous: 'Неоднородный',
  frame: 'Каркас',
  'cross-frame': 'Перекрёстный каркас',
  masonry: 'Кладка',
  log: 'Бревно',
  membrane: 'Мембрана',
  'air-gap': 'Замкнутая прослойка',
  'ventilated-gap': 'Вентилируемый зазор',
}

/** Whether λ and μ of such a layer follow from its make-up and not from its material alone. */
export function isCompositeKind(kind: LayerKind): boolean {
  return isCompositeLayer({ kind }) || kind === 'log'
}

/** By the layer's position among all layers of the construction, again from the first after the last. */
const layerColors = ['#a6a29a', '#bfaf90', '#e4b75f', '#8e9a9c', '#849bac', '#c99677'] as const

export function layerColorAt(position: number): string {
  return layerColors[position % layerColors.length]!
}
