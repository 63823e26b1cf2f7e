/*
 * Turns the parts and stocks of an order into the sorted lists that the greedy runs start from.
 */
import { type CuttingInput, type ResolvedStock, resolveStock } from '../../order/input.ts'
import { toTenths } from '../../order/lengths.ts'
import { compareText } from '../../order/text-order.ts'
import type { CuttingPiece } from '../../result/build-result.ts'

/** Every piece of the order by material, the longest first. */
export function expandPieces(input: CuttingInput): CuttingPiece[] {
  const materialOrder = new Map(input.materials.map((material, index) => [material.id, index]))
  // A material that is not listed ranks after those that are: with two materials at 0 and 1, it
  // gets 2.
  const orderOf = (piece: CuttingPiece) => materialOrder.get(piece.input.materialId) ?? materialOrder.size
  return input.parts
    .flatMap(part =>
      Array.from({ length: part.quantity }, (_, index) => ({
        input: part,
        instanceId: `${part.id}#${index + 1}`,
        size: toTenths(part.lengthMm),
      })),
    )
    .sort(
      (a, b) =>
        orderOf(a) - orderOf(b) ||
        b.size - a.size ||
        (a.input === b.input ? 0 : compareText(a.input.id, b.input.id)) ||
        compareText(a.instanceId, b.instanceId),
    )
}

/**
 * Sorted by id because `greedyPack` sorts stably by origin and length, which leaves rows that tie
 * in this order.
 */
export function resolveStocks(input: CuttingInput): ResolvedStock[] {
  return input.stocks
    .map(stock => resolveStock(stock, input.materials))
    .sort((a, b) => compareText(a.id, b.id))
}
