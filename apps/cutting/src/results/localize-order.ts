import {
  type CuttingBoard,
  type CuttingMaterial,
  DEFAULT_MATERIAL_ID,
  type PartInput,
  type PlacedPart,
} from '@marlox/cutting-core'
import { translate } from '../language/translate.ts'
import { type CuttingOrder, DEFAULT_ORDER_NAME } from '../model/order.ts'

const DEFAULT_LABEL = 'Деталь'

/** Gives a part's label for display. Only one that the user left blank is translated, not one typed as "Деталь". */
export function partLabeller({ draft }: CuttingOrder): (partId: string, label: string) => string {
  const isBlank = new Map(draft.parts.map(row => [row.id, row.description.trim() === '']))
  const defaultLabel = translate(DEFAULT_LABEL)
  return (partId, label) => ((isBlank.get(partId) ?? label === DEFAULT_LABEL) ? defaultLabel : label)
}

/** A copy for display, with the default names in the current language. The boards of its `result` stay as they are. */
export function localizeOrder(order: CuttingOrder): CuttingOrder {
  const labelOf = partLabeller(order)
  const localizeInput = (part: PartInput) => ({ ...part, label: labelOf(part.id, part.label) })
  const localizePlaced = (part: PlacedPart) => ({ ...part, label: labelOf(part.partId, part.label) })
  const localizeBoard = (board: CuttingBoard): CuttingBoard => ({
    ...board,
    stock:
      board.stock.materialId === DEFAULT_MATERIAL_ID
        ? { ...board.stock, label: translate('По умолчанию') }
        : board.stock,
    parts: board.parts.map(localizePlaced),
    physicalParts: board.physicalParts?.map(parts => parts.map(localizePlaced)),
  })
  return {
    ...order,
    name: localizeOrderName(order.name),
    input: { ...order.input, parts: order.input.parts.map(localizeInput) },
    boards: order.boards.map(localizeBoard),
    result: order.result && { ...order.result, unmet: order.result.unmet.map(localizeInput) },
  }
}

export function localizeOrderName(name: string): string {
  return name === DEFAULT_ORDER_NAME ? translate(DEFAULT_ORDER_NAME) : name
}

export function localizeMaterials(materials: CuttingMaterial[]): CuttingMaterial[] {
  return materials.map(material =>
    material.id === DEFAULT_MATERIAL_ID ? { ...material, name: translate('По умолчанию') } : material,
  )
}
