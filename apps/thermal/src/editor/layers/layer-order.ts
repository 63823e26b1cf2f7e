/*
 * Works out the order after a drag without altering the given list. An unchanged order is
 * signalled by identity, which `canMoveLayer` relies on.
 */
import type { EnvelopeLayer } from '@marlox/thermal-core'

/** The layers with one moved beside another; the very same list when that changes nothing. */
export function moveLayer(
  layers: EnvelopeLayer[],
  movingId: string,
  targetId: string,
  side: 'before' | 'after',
): EnvelopeLayer[] {
  const moving = layers.find(layer => layer.id === movingId)
  if (!moving || movingId === targetId) return layers
  const moved = layers.filter(layer => layer !== moving)
  // Looked up after the moving layer is taken out, so the index needs no correction. Moving a
  // after c in a, b, c, d finds c at 1 and inserts at 2: b, c, a, d.
  const target = moved.findIndex(layer => layer.id === targetId)
  if (target < 0) return layers
  moved.splice(side === 'before' ? target : target + 1, 0, moving)
  return moved.every((layer, index) => layer === layers[index]) ? layers : moved
}

export function canMoveLayer(
  layers: EnvelopeLayer[],
  movingId: string,
  targetId: string,
  side: 'before' | 'after',
): boolean {
  return moveLayer(layers, movingId, targetId, side) !== layers
}
