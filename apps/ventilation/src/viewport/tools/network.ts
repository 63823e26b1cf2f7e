import { distance3d, pointAtRatio, wholeMm } from '@marlox/ventilation-core'
import { commitToolPoint } from '../../discipline.ts'
import { LINE_BLACK } from '../../scene/colors.ts'
import { dashedLine, lineCylinder } from '../../scene/objects/lines.ts'
import type { Viewport } from '../viewport.ts'
import type { Tool } from './tool.ts'
import { typedLengthM } from './typed-length.ts'

/** Draws ducts, and places terminals, sources and inline components. */
export function networkTool(viewport: Viewport): Tool {
  function showLength(): void {
    const { hoverPoint, setMeasurement } = viewport.state
    const start = viewport.lineStart()
    if (!start || !hoverPoint) return
    const valueMm = wholeMm(distance3d(start, hoverPoint))
    setMeasurement({ owner: 'line', label: 'Длина', valueMm, editable: true, state: 'live' })
  }

  return {
    frame(pointer) {
      if (viewport.infer(pointer)) showLength()
    },

    beforeValue: showLength,

    press(pointer) {
      const snap = viewport.infer(pointer)
      if (!snap) return
      const { state } = viewport
      const { tool, project, addLinePoint, addTerminal, addSource, addComponent } = state
      const segmentId = tool === 'component' ? viewport.pick(pointer, ['segment'])?.objectId : undefined
      const actions = { addLinePoint, addTerminal, addSource, addComponent }
      if (!commitToolPoint({ tool, project, point: snap.point, segmentId, ...actions }))
        state.setSelection([])
      else if (tool === 'line') state.setMeasurement(undefined)
    },

    typed(typed) {
      const { hoverPoint, addLinePoint, setMeasurement } = viewport.state
      const start = viewport.lineStart()
      const lengthM = typedLengthM(typed)
      if (!start || !hoverPoint || !lengthM) return
      const hoveredM = distance3d(start, hoverPoint)
      if (hoveredM < 1e-6) return
      addLinePoint(pointAtRatio(start, hoverPoint, lengthM / hoveredM))
      setMeasurement(undefined)
    },

    cancelTyped() {
      viewport.state.finishLine()
      viewport.state.setMeasurement(undefined)
    },

    key({ code, down, repeat }) {
      // Only on the way down: the vertical must outlast Shift, which one lets go of to type its length.
      if (down && !repeat && code.startsWith('Shift') && viewport.pointerInside) viewport.framePending = true
      return false
    },

    changed({ lineStartNodeId, measurement }) {
      // Another level or system ends the line, and its field would go on taking the keys.
      if (lineStartNodeId === undefined && measurement?.owner === 'line')
        viewport.state.setMeasurement(undefined)
    },

    picture() {
      const { hoverPoint, volumeMode } = viewport.state
      const start = viewport.lineStart()
      if (!start || !hoverPoint) return {}
      const line = volumeMode
        ? dashedLine(start, hoverPoint, '#e86f35', 0.25, 0.12)
        : lineCylinder(start, hoverPoint, LINE_BLACK, 0.72)
      return { preview: { objects: [line], clipped: true } }
    },
  }
}
