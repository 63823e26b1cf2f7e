import type { CuttingMaterial } from '@marlox/cutting-core'
import { useMemo } from 'react'
import { useLanguage } from '../language/use-language.ts'
import type { CuttingOrder } from '../model/order.ts'
import { localizeMaterials, localizeOrder, partLabeller } from './localize-order.ts'
import { groupBoardsByMaterial, toMaterialSections } from './material-groups.ts'

/** All that decides how a result is shown: which one it is, and the names of its materials and parts. */
function resultKey(order: CuttingOrder, materials: CuttingMaterial[]): string {
  const shownIds = new Set(order.boards.map(board => board.stock.materialId))
  const labelOf = partLabeller(order)
  return JSON.stringify([
    order.calculationId,
    materials.filter(material => shownIds.has(material.id)),
    (order.resultInput ?? order.input).parts.map(part => labelOf(part.id, part.label)),
  ])
}

/**
 * The result, grouped and in the current language. Every keystroke in the tables brings a fresh copy of the order;
 * this stays the same meanwhile, so that no diagram is laid out or drawn again.
 */
export function useShownResult(order: CuttingOrder, materials: CuttingMaterial[]) {
  const language = useLanguage()
  const key = resultKey(order, materials)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for the order and the materials
  return useMemo(() => {
    const { boards, result } = localizeOrder(order)
    const groups = groupBoardsByMaterial(boards, localizeMaterials(materials))
    return { groups, sections: toMaterialSections(groups), unmet: result?.unmet ?? [] }
  }, [key, language])
}
