import type { LayerKind } from '@marlox/thermal-core'

export const LAYER_KIND_LABELS: Readonly<Record<LayerKind, string>> = {
  solid: 'Однородный',
  heterogeneous: 'Неоднородный',
  frame: 'Каркас',
  'cross-frame': 'Перекрёстный каркас',
  masonry: 'Кладка',
  // Logs come only with the thermal calculator's draft, and are calculated as a solid layer.
  log: 'Однородный',
  membrane: 'Мембрана',
  'air-gap': 'Замкнутая прослойка',
  'ventilated-gap': 'Вентилируемый зазор',
}
