import { clamp } from '@marlox/ventilation-core'
import { WebGLRenderer } from 'three'
import type { CommandBus } from '../shell/command-bus.ts'
import { type Placing, registerCommands } from './input/commands.ts'
import { listen } from './input/listen.ts'
import type { Router } from './input/router.ts'

const SIDE_PANEL = '.surface-panel'
/** What may change the picture at once, or begin a movement. */
const TOUCHES = ['pointermove', 'pointerdown', 'pointerup', 'wheel', 'keydown', 'keyup', 'focusin']
/** So long after the last touch and the last new picture. */
const REST_AFTER_MS = 2000
/** How soon it then shows what comes without a touch, such as a plan that has been read. */
const REST_FRAME_MS = 250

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

  let stirredAt = performance.now()
  const drawFrame = () => {
    router.viewport.fieldInUse = workbench.querySelector(`${SIDE_PANEL} input:focus`) !== null
    router.tick()
    if (renderer && stage.draw(renderer)) stirredAt = performance.now()
  }
  // A studio that stands open all day would keep a core busy with frames in which nothing happens.
  let request = requestAnimationFrame(loop)
  let rest: ReturnType<typeof setTimeout> | undefined
  function loop() {
    if (performance.now() - stirredAt < REST_AFTER_MS) request = requestAnimationFrame(loop)
    else rest = setTimeout(endRest, REST_FRAME_MS)
    drawFrame()
  }
  function endRest() {
    clearTimeout(rest)
    rest = undefined
    request = requestAnimationFrame(loop)
  }
  function touch() {
    stirredAt = performance.now()
    if (rest !== undefined) endRest()
  }
  for (const type of TOUCHES) addEventListener(type, touch, { capture: true, signal: mounted.signal })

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
    clearTimeout(rest)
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
