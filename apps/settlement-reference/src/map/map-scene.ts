/*
 * Shows a map on two stacked canvases: the renderer paints the lower one, while guides and place
 * labels go on the upper one, which also receives the input. Pointers, wheel, keys and buttons
 * each produce a new view and pass it to `#look`, which stores it in the shared holder and redraws
 * both canvases. Layers come in through `show`, which waits for the renderer and gives way to a
 * later request. After `dispose` the listeners, the resize observer and the renderer are all
 * stopped.
 */
import type { Capital, MapLayer, SettlementPlace } from '@marlox/climate-selector'
import { drawGuides, drawPlaces } from './map-labels.ts'
import { MapRenderer } from './map-renderer.ts'
import {
  type MapView,
  moved,
  type Position,
  type Size,
  viewAround,
  viewTransform,
  WHOLE_MAP,
  zoomAt,
} from './map-view.ts'

interface SceneElements {
  /** Gives the map its size. */
  frame: HTMLElement
  map: HTMLCanvasElement
  /** Lies above the map: labels, guides and the user's hand. */
  labels: HTMLCanvasElement
}

const GREATEST_PIXEL_RATIO = 2
const ZOOM_STEP = 1.5

/** How far an arrow key moves the map, in CSS pixels: against its direction, as when a page scrolls. */
const KEY_STEPS: Record<string, Position> = {
  ArrowLeft: { x: 60, y: 0 },
  ArrowRight: { x: -60, y: 0 },
  ArrowUp: { x: 0, y: 60 },
  ArrowDown: { x: 0, y: -60 },
}

/** One map on the screen with its labels, moved by pointers, wheel, keys and buttons. */
export class MapScene {
  readonly #elements: SceneElements
  /** Outlives the scene. */
  readonly #view: { current: MapView }
  readonly #capitals: readonly Capital[]
  readonly #renderer: MapRenderer
  readonly #resizes: ResizeObserver
  readonly #ended = new AbortController()
  /**
   * Pressed pointers by id, with their last position on the labels' canvas.
   */
  readonly #pointers = new Map<number, Position>()
  #place: SettlementPlace
  /**
   * `#wanted` is the layer asked for last, `#shown` the one that has finished loading and is
   * drawn. They differ during a transfer and after a failure.
   */
  #wanted?: MapLayer
  #shown?: MapLayer

  constructor(
    elements: SceneElements,
    view: { current: MapView },
    capitals: readonly Capital[],
    place: SettlementPlace,
  ) {
    this.#elements = elements
    this.#view = view
    this.#capitals = capitals
    this.#place = place
    this.#renderer = new MapRenderer(elements.map)
    this.#renderer.onRestore = () => this.#redraw()
    // The view holds the plane point in the middle and not a pixel offset, so a redraw is enough
    // to keep the middle through a resize.
    this.#resizes = new ResizeObserver(() => this.#redraw())
    this.#resizes.observe(elements.frame)
    this.#listen()
    this.#redraw()
  }

  /** Shows a layer once it is loaded, unless another is wanted by then; without one only the labels. */
  async show(layer: MapLayer | undefined, address = ''): Promise<void> {
    this.#wanted = layer
    this.#shown = undefined
    this.#redraw()
    if (!layer) return
    await this.#renderer.load(layer.id, address)
    // If A is asked for and then B, the end of A's transfer finds B wanted and leaves the screen
    // alone. The comparison is by object, not by id.
    if (this.#wanted !== layer) return
    this.#shown = layer
    try {
      this.#redraw()
    } catch (error) {
      // Drawing throws for a legend that does not match the map. Without this reset every later
      // redraw, say on a resize, would throw again.
      this.#shown = undefined
      this.#redraw()
      throw error
    }
  }

  mark(place: SettlementPlace): void {
    this.#place = place
    this.#redraw()
  }

  zoomIn(): void {
    this.#look(zoomAt(this.#view.current, ZOOM_STEP, this.#size()))
  }

  zoomOut(): void {
    // The inverse step, so it undoes `zoomIn` unless a zoom limit cut one of them short.
    this.#look(zoomAt(this.#view.current, 1 / ZOOM_STEP, this.#size()))
  }

  showWhole(): void {
    this.#look(WHOLE_MAP)
  }

  showPlace(): void {
    const { latitude, longitude } = this.#place
    if (Number.isFinite(latitude) && Number.isFinite(longitude)) {
      this.#look(viewAround(latitude!, longitude!))
    }
  }

  dispose(): void {
    // A `show` that is still waiting then finds another wish than its own and does not draw.
    this.#wanted = undefined
    this.#resizes.disconnect()
    this.#renderer.dispose()
    this.#ended.abort()
  }

  #look(view: MapView): void {
    this.#view.current = view
    this.#redraw()
  }

  #size(): Size {
    const { clientWidth: width, clientHeight: height } = this.#elements.frame
    return { width, height }
  }

  #redraw(): void {
    const size = this.#size()
    // A frame without a size, such as a hidden one, would make the scale 0. The observer calls
    // again when the frame gets its size.
    if (!size.width || !size.height) return
    // A screen with 3 device pixels per CSS pixel is drawn at 2, which saves more than half of the
    // pixels.
    const ratio = Math.min(GREATEST_PIXEL_RATIO, window.devicePixelRatio || 1)
    const transform = viewTransform(this.#view.current, size)
    this.#renderer.draw(this.#shown?.id, transform, size.width, size.height, ratio, this.#shown?.legend)

    const { labels } = this.#elements
    // Setting the size clears the canvas and resets its transform and compositing mode, so the
    // scale below does not add up, and the changes made for printing vanish.
    labels.width = Math.round(size.width * ratio)
    labels.height = Math.round(size.height * ratio)
    const context = labels.getContext('2d')!
    context.scale(ratio, ratio)
    drawGuides(context, this.#shown?.guides ?? [], transform)
    drawPlaces(context, this.#place, this.#capitals, this.#view.current.zoom, transform, size)
  }

  #listen(): void {
    const { labels } = this.#elements
    const options = { signal: this.#ended.signal }
    // One release may arrive through several of these events; deleting an id that is gone does
    // nothing.
    const forget = ({ pointerId }: PointerEvent) => void this.#pointers.delete(pointerId)
    labels.addEventListener('pointerdown', this.#press, options)
    labels.addEventListener('pointermove', this.#drag, options)
    labels.addEventListener('pointerup', forget, options)
    labels.addEventListener('pointercancel', forget, options)
    labels.addEventListener('lostpointercapture', forget, options)
    // A passive listener could not keep the page from scrolling.
    labels.addEventListener('wheel', this.#turnWheel, { ...options, passive: false })
    labels.addEventListener('keydown', this.#pressKey, options)
    labels.addEventListener('contextmenu', event => event.preventDefault(), options)
    addEventListener('beforeprint', this.#drawForPaper, options)
    addEventListener('afterprint', () => this.#redraw(), options)
  }

  /** The browser prints no picture of the graphics card, so the labels' canvas takes the map too. */
  readonly #drawForPaper = (): void => {
    // The context does not preserve its drawing buffer once it has been shown, so the map is drawn
    // anew just before it is copied.
    this.#redraw()
    const { map, labels } = this.#elements
    const context = labels.getContext('2d')!
    // The map's canvas is already in device pixels; under the labels' scale it would come out too
    // large.
    context.resetTransform()
    // The labels are already there, so the map has to go in behind them.
    context.globalCompositeOperation = 'destination-over'
    context.drawImage(map, 0, 0)
  }

  readonly #press = (event: PointerEvent): void => {
    // The main button or a touch, and the right button, whose menu is suppressed for this reason.
    if (event.button !== 0 && event.button !== 2) return
    this.#pointers.set(event.pointerId, this.#positionOf(event))
    this.#elements.labels.setPointerCapture(event.pointerId)
  }

  /** One pointer moves the map; of two, each moves it by half and their distance zooms it. */
  readonly #drag = (event: PointerEvent): void => {
    const before = this.#pointers.get(event.pointerId)
    if (!before) return
    const now = this.#positionOf(event)
    const other = [...this.#pointers].find(([id]) => id !== event.pointerId)?.[1]
    let view = this.#view.current
    if (other) {
      const distance = Math.hypot(before.x - other.x, before.y - other.y)
      const middle = { x: (before.x + other.x) / 2, y: (before.y + other.y) / 2 }
      // Almost touching pointers would give a huge factor, or a division by zero. Otherwise a
      // distance growing from 100 to 150 zooms by 1.5.
      if (distance > 2) {
        const factor = Math.hypot(now.x - other.x, now.y - other.y) / distance
        view = zoomAt(view, factor, this.#size(), middle)
      }
    }
    // Two fingers that both go 10 pixels to the right report separately, and 5 + 5 moves the map
    // by the same 10.
    const share = other ? 0.5 : 1
    this.#pointers.set(event.pointerId, now)
    const by = { x: (now.x - before.x) * share, y: (now.y - before.y) * share }
    this.#look(moved(view, by, this.#size()))
  }

  readonly #turnWheel = (event: WheelEvent): void => {
    event.preventDefault()
    // The exponent makes opposite turns cancel: a delta of 100 gives about 0.861, one of -100
    // about 1.162, and their product is 1.
    const factor = Math.exp(-0.0015 * event.deltaY)
    this.#look(zoomAt(this.#view.current, factor, this.#size(), this.#positionOf(event)))
  }

  readonly #pressKey = (event: KeyboardEvent): void => {
    const step = KEY_STEPS[event.key]
    // With Alt the arrows lead back and forth between pages.
    if (!step || event.altKey) return
    event.preventDefault()
    this.#look(moved(this.#view.current, step, this.#size()))
  }

  #positionOf({ clientX, clientY }: MouseEvent): Position {
    const { left, top } = this.#elements.labels.getBoundingClientRect()
    return { x: clientX - left, y: clientY - top }
  }
}
