import { clamp } from '@marlox/ventilation-core'
import { WebGLRenderer } from 'three'
import type { CommandBus } from '../shell/command-bus.ts'
import { type Placing, registerCommands } from './input/commands.ts'
import { listen } from './input/listen.ts'
import type { Router } from './input/router.ts'

const SIDE_PANEL = '.surface-panel'

/** Nothing where the machine offers no WebGL 2. */
function createRenderer(): WebGLRenderer | undefined {
  const canvas = document.createElement('canvas')
  const context = canvas.getContext('webgl2', { antialias: true, alpha: false })
  if (!context) return undefined
  const renderer = new WebGLRenderer({ canvas, context })
  renderer.localClippingEnabled = true
  return renderer
}

/** A driver that restarts takes the context away, and usually gives it back a moment later. */
export type Graphics = 'working' | 'absent' | 'lost'

/**
 * Puts a viewport on the page: its canvas into the element, its listeners, its commands and its frames. Gives the
 * function that takes it off again.
 */
export function mountViewport(
  element: HTMLElement,
  router: Router,
  commands: CommandBus,
  onGraphics: (graphics: Graphics) => void,
): () => void {
  const { stage } = router.viewport
  const workbench = element.closest('.workbench') ?? element
  const placing: Placing = {
    toViewport({ clientX, clientY }) {
      const { left, top } = element.getBoundingClientRect()
      return { x: clientX - left, y: clientY - top }
    },
    occludedRightPx() {
      const panel = workbench.querySelector(SIDE_PANEL)?.getBoundingClientRect()
      return panel ? clamp(element.getBoundingClientRect().right - panel.left, 0, element.clientWidth) : 0
    },
  }
  const renderer = createRenderer()
  const mounted = new AbortController()
  const unregister = registerCommands(commands, router, placing)

  const drawFrame = () => {
    router.viewport.fieldInUse = workbench.querySelector(`${SIDE_PANEL} input:focus`) !== null
    router.tick()
    if (renderer) stage.draw(renderer)
  }
  let request = requestAnimationFrame(function loop() {
    request = requestAnimationFrame(loop)
    drawFrame()
  })

  const followPanel = () => {
    const coveredPx = placing.occludedRightPx()
    if (coveredPx === 0) stage.rig.clearViewOffset()
    router.act(() => (router.viewport.coveredRightPx = coveredPx))
  }
  let panel: Element | null = null
  const panelWatcher = new MutationObserver(() => {
    const shown = workbench.querySelector(SIDE_PANEL)
    if (shown !== panel) followPanel()
    panel = shown
  })
  panelWatcher.observe(workbench, { childList: true, subtree: true })

  const resize = () => {
    stage.rig.resize(element.clientWidth, element.clientHeight)
    renderer?.setDrawingBufferSize(stage.rig.width, stage.rig.height, Math.min(devicePixelRatio, 2))
    followPanel()
    // A canvas is emptied by a new size, and would flash.
    stage.invalidate()
    drawFrame()
  }
  const sizeWatcher = new ResizeObserver(resize)
  sizeWatcher.observe(element)
  stage.rig.resize(element.clientWidth, element.clientHeight)

  if (renderer) {
    const canvas = renderer.domElement
    element.prepend(canvas)
    stage.rig.controls.connect(canvas)
    const { signal } = mounted
    const restore = () => {
      stage.invalidate()
      onGraphics('working')
    }
    canvas.addEventListener('webglcontextlost', () => onGraphics('lost'), { signal })
    canvas.addEventListener('webglcontextrestored', restore, { signal })
    listen(element, { router, commands, placing }, signal)
  }
  onGraphics(renderer ? 'working' : 'absent')

  return () => {
    cancelAnimationFrame(request)
    mounted.abort()
    unregister()
    panelWatcher.disconnect()
    sizeWatcher.disconnect()
    router.viewport.cancelGesture()
    stage.dispose()
    if (!renderer) return
    stage.rig.controls.dispose()
    renderer.dispose()
    renderer.forceContextLoss()
    renderer.domElement.remove()
  }
}
