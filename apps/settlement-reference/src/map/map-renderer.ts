import type { LegendEntry } from '@marlox/climate-selector'
import type { ParsedMap } from '@marlox/reference-assets/prepared-map'
import { loadPreparedMap, type SharedRegions } from './load-prepared-map.ts'
import {
  fillFragmentShader,
  fillVertexShader,
  legendEntries,
  lineFragmentShader,
  lineVertexShader,
} from './shaders.ts'

/** A point of the map plane lies at its coordinates × s + (x, y), in CSS pixels from the top left corner. */
export interface ViewTransform {
  s: number
  x: number
  y: number
}

interface Shape {
  array: WebGLVertexArrayObject
  buffer: WebGLBuffer
}

interface Uploaded {
  fill: Shape
  zones: Shape
  regions: Shape
}

interface LayerEntry {
  loading?: Promise<LayerEntry>
  data?: ParsedMap
  uploaded?: Uploaded
}

type Attribute = [name: string, size: number]

const lines = [
  { shape: 'zones', color: [0.388, 0.506, 0.427, 0.4], width: 0.28 },
  { shape: 'regions', color: [1, 1, 1, 0.72], width: 1.9 },
  { shape: 'regions', color: [0.298, 0.376, 0.42, 0.87], width: 0.8 },
] as const

/** Draws the thematic maps of one panel and keeps those once loaded on the graphics card. */
export class MapRenderer {
  /** Called when the graphics card is back after it was lost. */
  onRestore: () => void = () => {}
  private readonly canvas: HTMLCanvasElement
  private readonly gl: WebGL2RenderingContext
  private readonly layers = new Map<string, LayerEntry>()
  private readonly sharedRegions: SharedRegions = new Map()
  private fillProgram!: WebGLProgram
  private lineProgram!: WebGLProgram
  private lost = false
  private disposed = false

  constructor(canvas: HTMLCanvasElement) {
    const gl = canvas.getContext('webgl2', { alpha: true, antialias: true, premultipliedAlpha: false })
    if (!gl) throw new Error('Для карты нужен браузер с поддержкой WebGL 2.')
    this.canvas = canvas
    this.gl = gl
    canvas.addEventListener('webglcontextlost', this.lose)
    canvas.addEventListener('webglcontextrestored', this.restore)
    this.init()
  }

  /** Loads a layer once; callers at the same time share the transfer. */
  async load(id: string, address: string): Promise<void> {
    let entry = this.layers.get(id)
    if (!entry) {
      entry = {}
      entry.loading = this.fetchLayer(entry, address)
      this.layers.set(id, entry)
    }
    try {
      await entry.loading
    } catch (error) {
      if (this.layers.get(id) === entry) this.layers.delete(id)
      throw error
    }
  }

  /** Clears the canvas and draws a layer, if it is loaded. Width and height are in CSS pixels. */
  draw(
    id: string | undefined,
    view: ViewTransform,
    width: number,
    height: number,
    pixelRatio: number,
    legend: readonly LegendEntry[] = [],
  ): void {
    if (this.lost || this.disposed) return
    const { gl, canvas } = this
    const [pixelWidth, pixelHeight] = [Math.round(width * pixelRatio), Math.round(height * pixelRatio)]
    if (canvas.width !== pixelWidth) canvas.width = pixelWidth
    if (canvas.height !== pixelHeight) canvas.height = pixelHeight
    gl.viewport(0, 0, pixelWidth, pixelHeight)
    gl.clearColor(0, 0, 0, 0)
    gl.clear(gl.COLOR_BUFFER_BIT)
    const { data, uploaded } = (id !== undefined && this.layers.get(id)) || {}
    if (!data || !uploaded) return
    const { colors, values } = legendUniforms(legend, data)

    const uniform = (program: WebGLProgram, name: string) => gl.getUniformLocation(program, name)
    this.transform(this.fillProgram, view, width, height)
    gl.uniform3fv(uniform(this.fillProgram, 'u_colors'), colors)
    gl.uniform1fv(uniform(this.fillProgram, 'u_values'), values)
    gl.uniform1i(uniform(this.fillProgram, 'u_count'), legend.length)
    gl.bindVertexArray(uploaded.fill.array)
    gl.drawArrays(gl.TRIANGLES, 0, data.fill.length / 3)

    this.transform(this.lineProgram, view, width, height)
    for (const { shape, color, width } of lines) {
      gl.uniform4fv(uniform(this.lineProgram, 'u_color'), color)
      gl.uniform1f(uniform(this.lineProgram, 'u_width'), width)
      gl.bindVertexArray(uploaded[shape].array)
      gl.drawArraysInstanced(gl.TRIANGLES, 0, 6, data[shape].length / 4)
    }
  }

  dispose(): void {
    this.disposed = true
    this.canvas.removeEventListener('webglcontextlost', this.lose)
    this.canvas.removeEventListener('webglcontextrestored', this.restore)
    for (const { uploaded } of this.layers.values()) {
      for (const { array, buffer } of Object.values(uploaded ?? {})) {
        this.gl.deleteVertexArray(array)
        this.gl.deleteBuffer(buffer)
      }
    }
    this.gl.deleteProgram(this.fillProgram)
    this.gl.deleteProgram(this.lineProgram)
    this.layers.clear()
    this.sharedRegions.clear()
  }

  private async fetchLayer(entry: LayerEntry, address: string): Promise<LayerEntry> {
    entry.data = await loadPreparedMap(address, this.sharedRegions)
    if (this.disposed) throw new Error('Карта закрыта.')
    if (!this.lost) this.upload(entry)
    return entry
  }

  private init(): void {
    const { gl } = this
    this.fillProgram = this.program(fillVertexShader, fillFragmentShader)
    this.lineProgram = this.program(lineVertexShader, lineFragmentShader)
    gl.enable(gl.BLEND)
    gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA)
  }

  private program(vertex: string, fragment: string): WebGLProgram {
    const { gl } = this
    const program = gl.createProgram()
    for (const [type, text] of [
      [gl.VERTEX_SHADER, vertex],
      [gl.FRAGMENT_SHADER, fragment],
    ] as const) {
      const shader = gl.createShader(type)!
      gl.shaderSource(shader, text)
      gl.compileShader(shader)
      if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS))
        throw new Error(gl.getShaderInfoLog(shader) ?? '')
      gl.attachShader(program, shader)
      gl.deleteShader(shader)
    }
    gl.linkProgram(program)
    if (!gl.getProgramParameter(program, gl.LINK_STATUS)) throw new Error(gl.getProgramInfoLog(program) ?? '')
    return program
  }

  private upload(entry: LayerEntry): void {
    const { fill, zones, regions } = entry.data!
    const ends: Attribute[] = [
      ['a_start', 2],
      ['a_end', 2],
    ]
    entry.uploaded = {
      fill: this.shape(this.fillProgram, fill, 0, [
        ['a_position', 2],
        ['a_value', 1],
      ]),
      zones: this.shape(this.lineProgram, zones, 1, ends),
      regions: this.shape(this.lineProgram, regions, 1, ends),
    }
  }

  /** Puts floats on the graphics card; with a divisor of 1 the attributes advance once an instance. */
  private shape(
    program: WebGLProgram,
    floats: Float32Array,
    divisor: number,
    attributes: Attribute[],
  ): Shape {
    const { gl } = this
    const array = gl.createVertexArray()
    gl.bindVertexArray(array)
    const buffer = this.buffer(floats)
    const stride = 4 * attributes.reduce((sum, [, size]) => sum + size, 0)
    let offset = 0
    for (const [name, size] of attributes) {
      const location = gl.getAttribLocation(program, name)
      gl.enableVertexAttribArray(location)
      gl.vertexAttribPointer(location, size, gl.FLOAT, false, stride, offset)
      gl.vertexAttribDivisor(location, divisor)
      offset += 4 * size
    }
    gl.bindVertexArray(null)
    return { array, buffer }
  }

  private buffer(floats: Float32Array): WebGLBuffer {
    const { gl } = this
    const buffer = gl.createBuffer()
    gl.bindBuffer(gl.ARRAY_BUFFER, buffer)
    gl.bufferData(gl.ARRAY_BUFFER, floats, gl.STATIC_DRAW)
    return buffer
  }

  private transform(program: WebGLProgram, view: ViewTransform, width: number, height: number): void {
    const { gl } = this
    // biome-ignore lint/correctness/useHookAtTopLevel: no hook, the graphics interface calls it so
    gl.useProgram(program)
    gl.uniform3f(gl.getUniformLocation(program, 'u_transform'), view.s, view.x, view.y)
    gl.uniform2f(gl.getUniformLocation(program, 'u_view'), width, height)
  }

  private readonly lose = (event: Event): void => {
    // Without this the browser does not give the context back.
    event.preventDefault()
    this.lost = true
  }

  private readonly restore = (): void => {
    this.lost = false
    this.init()
    for (const entry of this.layers.values()) if (entry.data) this.upload(entry)
    this.onRestore()
  }
}

function legendUniforms(legend: readonly LegendEntry[], { values: categories }: ParsedMap) {
  if (!Array.isArray(legend) || legend.length < 1 || legend.length > legendEntries) {
    throw new Error('Некорректная легенда карты.')
  }
  const known = new Set(legend.map(({ value }) => value))
  if (!categories.isSubsetOf(known)) throw new Error('Легенда не соответствует категориям карты.')
  const colors = new Float32Array(3 * legendEntries)
  const values = new Float32Array(legendEntries)
  for (const [i, { value, color }] of legend.entries()) {
    if (!/^#[0-9a-f]{6}$/i.test(color) || !Number.isFinite(value)) {
      throw new Error('Некорректный цвет или код зоны.')
    }
    const channels = [1, 3, 5].map(at => Number.parseInt(color.slice(at, at + 2), 16) / 255)
    colors.set(channels, 3 * i)
    values[i] = value
  }
  return { colors, values }
}
