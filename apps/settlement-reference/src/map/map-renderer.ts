/*
 * Draws prepared maps with WebGL 2: coloured triangles first, then three passes of lines over
 * them. A layer is fetched and uploaded by `load`, and `draw` paints it by its id, or just clears
 * the canvas while it is not there. The parsed floats stay in memory beside the graphics objects,
 * so after a lost context the maps are uploaded again without a new transfer. Two flags, for a
 * lost context and for disposal, hold back drawing and uploading.
 */
import type { LegendEntry } from '@marlox/climate-selector'
import type { ParsedMap } from '@marlox/reference-assets/prepared-map'
import { loadPreparedMap, type SharedRegions } from './load-prepared-map.ts'
import {
  FILL_FRAGMENT_SHADER,
  FILL_VERTEX_SHADER,
  LEGEND_ENTRIES,
  LINE_FRAGMENT_SHADER,
  LINE_VERTEX_SHADER,
  SEGMENTS_IN_ROW,
} from './shaders.ts'

/** A point of the map plane lies at its coordinates × s + (x, y), in CSS pixels from the top left corner. */
export interface ViewTransform {
  /**
   * CSS pixels per unit of the map plane. With s = 10 and x = 100, the plane coordinate 5 lands
   * 150 pixels from the left edge.
   */
  s: number
  x: number
  y: number
}

/** A map on the graphics card. */
interface Uploaded {
  fill: WebGLVertexArrayObject
  /**
   * Needed for deletion in `dispose`; drawing reaches the buffer through the vertex array.
   */
  fillBuffer: WebGLBuffer
  zones: WebGLTexture
  regions: WebGLTexture
}

/**
 * The fields are filled in order: `loading` at once, `data` after the transfer, `uploaded` when
 * the context is there to take it. Data without an upload is a valid state while the context is
 * lost, and `#restore` completes it.
 */
interface LayerEntry {
  loading?: Promise<LayerEntry>
  data?: ParsedMap
  uploaded?: Uploaded
}

/**
 * Later lines cover earlier ones. The regions are drawn twice, so the white line of 1.9 pixels
 * shows as a rim of about 0.55 on each side of the dark one of 0.8. `segments` names a field both
 * in `Uploaded` and in `ParsedMap`.
 */
const LINES = [
  { segments: 'zones', color: [0.388, 0.506, 0.427, 0.4], width: 0.28 },
  { segments: 'regions', color: [1, 1, 1, 0.72], width: 1.9 },
  { segments: 'regions', color: [0.298, 0.376, 0.42, 0.87], width: 0.8 },
] as const

/** Draws the thematic maps of one panel and keeps those once loaded on the graphics card. */
export class MapRenderer {
  /** Called when the graphics card is back after it was lost. */
  onRestore: () => void = () => {}
  readonly #canvas: HTMLCanvasElement
  readonly #gl: WebGL2RenderingContext
  readonly #layers = new Map<string, LayerEntry>()
  readonly #sharedRegions: SharedRegions = new Map()
  /**
   * Both programs are set by `#init` and replaced after every restored context, so locations taken
   * from the old ones must not be kept.
   */
  #fillProgram!: WebGLProgram
  #lineProgram!: WebGLProgram
  #lost = false
  #disposed = false

  constructor(canvas: HTMLCanvasElement) {
    const gl = canvas.getContext('webgl2', { alpha: true, antialias: true, premultipliedAlpha: false })
    if (!gl) throw new Error('Для карты нужен браузер с поддержкой WebGL 2.')
    this.#canvas = canvas
    this.#gl = gl
    canvas.addEventListener('webglcontextlost', this.#lose)
    canvas.addEventListener('webglcontextrestored', this.#restore)
    this.#init()
  }

  /** Loads a layer once; callers at the same time share the transfer. */
  async load(id: string, address: string): Promise<void> {
    // For a known id the address is not looked at: the first call decides where the layer comes
    // from.
    let entry = this.#layers.get(id)
    if (!entry) {
      // The entry has to exist before its promise, because `#fetchLayer` writes the data into it.
      entry = {}
      entry.loading = this.#fetchLayer(entry, address)
      this.#layers.set(id, entry)
    }
    try {
      await entry.loading
    } catch (error) {
      // A failed entry goes away so that the next call tries again. Several callers may wait for
      // the same failure, and by the time a later one gets here a new attempt may hold the id; the
      // comparison leaves that one alone.
      if (this.#layers.get(id) === entry) this.#layers.delete(id)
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
    if (this.#lost || this.#disposed) return
    const gl = this.#gl
    const canvas = this.#canvas
    const [pixelWidth, pixelHeight] = [Math.round(width * pixelRatio), Math.round(height * pixelRatio)]
    // Assigning a size reallocates the drawing buffer even if the number is the same, so it is
    // done on a real change.
    if (canvas.width !== pixelWidth) canvas.width = pixelWidth
    if (canvas.height !== pixelHeight) canvas.height = pixelHeight
    gl.viewport(0, 0, pixelWidth, pixelHeight)
    gl.clearColor(0, 0, 0, 0)
    gl.clear(gl.COLOR_BUFFER_BIT)
    const { data, uploaded } = (id !== undefined && this.#layers.get(id)) || {}
    if (!data || !uploaded) return
    // Throws for a legend that does not fit, including the empty default, once the layer is
    // loaded. The canvas is already cleared by then.
    const { colors, values } = legendUniforms(legend, data)

    const uniform = (program: WebGLProgram, name: string) => gl.getUniformLocation(program, name)
    // Uniforms go to the program in use, so `#transform`, which switches programs, comes before
    // the others are set.
    this.#transform(this.#fillProgram, view, width, height)
    gl.uniform3fv(uniform(this.#fillProgram, 'u_colors'), colors)
    gl.uniform1fv(uniform(this.#fillProgram, 'u_values'), values)
    gl.uniform1i(uniform(this.#fillProgram, 'u_count'), legend.length)
    gl.bindVertexArray(uploaded.fill)
    // Three floats make a corner: 18 floats are 6 corners, or two triangles.
    gl.drawArrays(gl.TRIANGLES, 0, data.fill.length / 3)

    this.#transform(this.#lineProgram, view, width, height)
    // The line shader has no attributes: it finds its corners from the vertex number and the
    // texture.
    gl.bindVertexArray(null)
    for (const { segments, color, width } of LINES) {
      gl.uniform4fv(uniform(this.#lineProgram, 'u_color'), color)
      gl.uniform1f(uniform(this.#lineProgram, 'u_width'), width)
      // The sampler `u_segments` keeps its initial value, texture unit 0, which is also the unit
      // that stays active here.
      gl.bindTexture(gl.TEXTURE_2D, uploaded[segments])
      // Four floats make a segment and six vertices its quad: 4096 floats give 1024 segments and
      // 6144 vertices.
      gl.drawArrays(gl.TRIANGLES, 0, (data[segments].length / 4) * 6)
    }
  }

  /**
   * A transfer still under way ends in an error in `#fetchLayer`, and `draw` does nothing from now
   * on.
   */
  dispose(): void {
    this.#disposed = true
    this.#canvas.removeEventListener('webglcontextlost', this.#lose)
    this.#canvas.removeEventListener('webglcontextrestored', this.#restore)
    const gl = this.#gl
    for (const { uploaded } of this.#layers.values()) {
      if (!uploaded) continue
      gl.deleteVertexArray(uploaded.fill)
      gl.deleteBuffer(uploaded.fillBuffer)
      gl.deleteTexture(uploaded.zones)
      gl.deleteTexture(uploaded.regions)
    }
    gl.deleteProgram(this.#fillProgram)
    gl.deleteProgram(this.#lineProgram)
    this.#layers.clear()
    this.#sharedRegions.clear()
  }

  async #fetchLayer(entry: LayerEntry, address: string): Promise<LayerEntry> {
    // The data is stored before the context is checked, so that `#restore` finds it if the context
    // is away at this moment.
    entry.data = await loadPreparedMap(address, this.#sharedRegions)
    // The renderer may have been disposed during the transfer; an upload now would create objects
    // that `dispose` has already passed by.
    if (this.#disposed) throw new Error('Карта закрыта.')
    if (!this.#lost) this.#upload(entry)
    return entry
  }

  /**
   * Runs again after each restored context, which comes back without programs and with blending at
   * its defaults.
   */
  #init(): void {
    const gl = this.#gl
    this.#fillProgram = this.#program(FILL_VERTEX_SHADER, FILL_FRAGMENT_SHADER)
    this.#lineProgram = this.#program(LINE_VERTEX_SHADER, LINE_FRAGMENT_SHADER)
    gl.enable(gl.BLEND)
    gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA)
  }

  #program(vertex: string, fragment: string): WebGLProgram {
    const gl = this.#gl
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
      // This only marks the shader: it lives on as long as the program it is attached to.
      gl.deleteShader(shader)
    }
    gl.linkProgram(program)
    if (!gl.getProgramParameter(program, gl.LINK_STATUS)) throw new Error(gl.getProgramInfoLog(program) ?? '')
    return program
  }

  /**
   * Needs the entry's data and a linked fill program, which `#triangles` asks for its attribute
   * locations.
   */
  #upload(entry: LayerEntry): void {
    const { fill, zones, regions } = entry.data!
    entry.uploaded = {
      ...this.#triangles(fill),
      zones: this.#segments(zones),
      regions: this.#segments(regions),
    }
  }

  /** Puts triangles on the graphics card as they are: x, y and category of each corner. */
  #triangles(floats: Float32Array): Pick<Uploaded, 'fill' | 'fillBuffer'> {
    const gl = this.#gl
    const fill = gl.createVertexArray()
    const fillBuffer = gl.createBuffer()
    gl.bindVertexArray(fill)
    gl.bindBuffer(gl.ARRAY_BUFFER, fillBuffer)
    gl.bufferData(gl.ARRAY_BUFFER, floats, gl.STATIC_DRAW)
    // A corner takes 12 bytes, three floats of 4: the position starts at byte 0 and the category
    // at byte 8.
    for (const [name, size, offset] of [
      ['a_position', 2, 0],
      ['a_value', 1, 8],
    ] as const) {
      const location = gl.getAttribLocation(this.#fillProgram, name)
      gl.enableVertexAttribArray(location)
      gl.vertexAttribPointer(location, size, gl.FLOAT, false, 12, offset)
    }
    gl.bindVertexArray(null)
    return { fill, fillBuffer }
  }

  /**
   * Puts segments on the graphics card as they are, four floats in a texel.
   * Drawn as instances of a quad they take several times as long where there is no graphics card.
   */
  #segments(floats: Float32Array): WebGLTexture {
    const gl = this.#gl
    const texture = gl.createTexture()
    const rowFloats = 4 * SEGMENTS_IN_ROW
    // For example, 10000 floats with 4096 to a row fill 2 rows and leave 1808 floats, which are
    // 452 texels of the third row.
    const fullRows = Math.floor(floats.length / rowFloats)
    const rest = floats.subarray(fullRows * rowFloats)
    gl.bindTexture(gl.TEXTURE_2D, texture)
    // Textures of 32-bit floats cannot be filtered without an extension, and the default filter
    // expects mipmaps, so with the defaults the texture could not be read.
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.NEAREST)
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.NEAREST)
    // The extra row takes the rest. It also keeps the height at 1 or more when there are no
    // segments, as the storage call demands.
    gl.texStorage2D(gl.TEXTURE_2D, 1, gl.RGBA32F, SEGMENTS_IN_ROW, fullRows + 1)
    gl.texSubImage2D(gl.TEXTURE_2D, 0, 0, 0, SEGMENTS_IN_ROW, fullRows, gl.RGBA, gl.FLOAT, floats)
    gl.texSubImage2D(gl.TEXTURE_2D, 0, 0, fullRows, rest.length / 4, 1, gl.RGBA, gl.FLOAT, rest)
    return texture
  }

  #transform(program: WebGLProgram, view: ViewTransform, width: number, height: number): void {
    const gl = this.#gl
    // biome-ignore lint/correctness/useHookAtTopLevel: no hook, the graphics interface calls it so
    gl.useProgram(program)
    gl.uniform3f(gl.getUniformLocation(program, 'u_transform'), view.s, view.x, view.y)
    gl.uniform2f(gl.getUniformLocation(program, 'u_view'), width, height)
  }

  readonly #lose = (event: Event): void => {
    // Without this the browser does not give the context back.
    event.preventDefault()
    this.#lost = true
  }

  /**
   * The programs come before the uploads, which need attribute locations, and the callback comes
   * last, since its owner may draw at once.
   */
  readonly #restore = (): void => {
    this.#lost = false
    this.#init()
    for (const entry of this.#layers.values()) if (entry.data) this.#upload(entry)
    this.onRestore()
  }
}

function legendUniforms(legend: readonly LegendEntry[], { values: categories }: ParsedMap) {
  if (!Array.isArray(legend) || legend.length < 1 || legend.length > LEGEND_ENTRIES) {
    throw new Error('Некорректная легенда карты.')
  }
  const known = new Set(legend.map(({ value }) => value))
  // The legend may list more than the map has, but not less: categories 1 and 2 pass with a legend
  // of 1, 2, 3 and fail with one of 1, 3.
  if (!categories.isSubsetOf(known)) throw new Error('Легенда не соответствует категориям карты.')
  const colors = new Float32Array(3 * LEGEND_ENTRIES)
  const values = new Float32Array(LEGEND_ENTRIES)
  for (const [i, { value, color }] of legend.entries()) {
    if (!/^#[0-9a-f]{6}$/i.test(color) || !Number.isFinite(value)) {
      throw new Error('Некорректный цвет или код зоны.')
    }
    // For example, #ff8000 becomes 1, 0.502 and 0.
    const channels = [1, 3, 5].map(at => Number.parseInt(color.slice(at, at + 2), 16) / 255)
    colors.set(channels, 3 * i)
    // If a value occurs twice, the first entry wins, because the shader stops at its first match.
    values[i] = value
  }
  return { colors, values }
}
