/*
 * Turns the browser's drag events on table rows into a new order of layers. A press on the handle
 * permits the drag, hovering marks where the layer would land, and the drop passes the new list to
 * `onReorder`. The press is a ref because it affects no rendering; the dragged id and the target
 * are state so that the table can show them. Both a drop and a cancelled drag finish in `end`.
 */
import type { EnvelopeLayer } from '@marlox/thermal-core'
import { type DragEvent, type PointerEvent, useRef, useState } from 'react'
import { canMoveLayer, moveLayer } from './layer-order.ts'

interface DropTarget {
  layerId: string
  side: 'before' | 'after'
}

/** Dragging rows of the layer table by their handles. */
export function useLayerDrag(
  layers: EnvelopeLayer[],
  onReorder: (layers: EnvelopeLayer[]) => void,
  onStart: () => void,
) {
  const [draggedId, setDraggedId] = useState<string>()
  const [target, setTarget] = useState<DropTarget>()
  const handlePressed = useRef(false)

  function end() {
    handlePressed.current = false
    setDraggedId(undefined)
    setTarget(undefined)
  }

  // The upper half of a row means before it: with top 100 and height 40, 119 is before and 120
  // after. Browsers hide the transferred data during dragover, hence the id from state first.
  function sourceAndSide(event: DragEvent<HTMLElement>) {
    const row = event.currentTarget.getBoundingClientRect()
    const side: DropTarget['side'] = event.clientY < row.top + row.height / 2 ? 'before' : 'after'
    return { sourceId: draggedId ?? event.dataTransfer.getData('text/plain'), side }
  }

  return {
    draggedId,
    target,
    rowHandlers: (id: string) => ({
      draggable: layers.length > 1,
      onPointerDown: (event: PointerEvent<HTMLElement>) => {
        // Remembered here because the target of dragstart is the draggable row, not the element
        // pressed.
        handlePressed.current = (event.target as Element).closest('.thermal-drag-handle') !== null
      },
      onPointerUp: () => {
        handlePressed.current = false
      },
      onDragStart: (event: DragEvent<HTMLElement>) => {
        if (!handlePressed.current) {
          event.preventDefault()
          return
        }
        event.dataTransfer.setData('text/plain', id)
        event.dataTransfer.effectAllowed = 'move'
        setDraggedId(id)
        onStart()
      },
      onDragOver: (event: DragEvent<HTMLElement>) => {
        const { sourceId, side } = sourceAndSide(event)
        // Returning without `preventDefault` makes the browser refuse a drop here.
        if (!canMoveLayer(layers, sourceId, id, side)) {
          setTarget(undefined)
          return
        }
        event.preventDefault()
        event.dataTransfer.dropEffect = 'move'
        // Dragover fires continually; returning the same object spares a render each time.
        setTarget(previous =>
          previous?.layerId === id && previous.side === side ? previous : { layerId: id, side },
        )
      },
      onDrop: (event: DragEvent<HTMLElement>) => {
        event.preventDefault()
        const { sourceId, side } = sourceAndSide(event)
        const moved = moveLayer(layers, sourceId, id, side)
        if (moved !== layers) onReorder(moved)
        end()
      },
      onDragEnd: end,
    }),
  }
}
