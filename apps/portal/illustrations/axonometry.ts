/** Width along the right side, depth along the left side, height; in metres. */
export type Point = readonly [x: number, y: number, z: number]

/**
 * Widths and dashes are in units of the SVG, not in metres, so they don't grow with the scale of
 * the drawing.
 */
export interface Look {
  fill?: string
  stroke?: string
  width?: number
  dash?: string
  opacity?: number
}

/** A drawing in isometric projection, seen from above the corner where both sides end. */
export class Axonometry {
  /**
   * Elements in the order of the calls. SVG paints later ones over earlier ones and nothing here
   * sorts by depth, so callers must draw from far to near.
   */
  readonly #shapes: string[] = []
  readonly #scale: number
  readonly #origin: readonly [number, number]

  constructor(scale: number, origin: readonly [number, number]) {
    this.#scale = scale
    this.#origin = origin
  }

  /**
   * The fill falls back to 'none' because SVG would otherwise paint the polygon black.
   */
  face(points: Point[], look: Look): void {
    this.#add('polygon', `points="${this.#project(points)}"`, { ...look, fill: look.fill ?? 'none' })
  }

  line(points: Point[], look: Look): void {
    this.#add('polyline', `points="${this.#project(points)}"`, { ...look, fill: 'none' })
  }

  /** A solid box; its top is the lightest side and its right one the darkest. */
  box([x, y, z]: Point, [dx, dy, dz]: Point, [top, left, right]: readonly string[], look: Look = {}): void {
    // Only the three sides that face the viewer are drawn: the top at z1, the left one at y1 and
    // the right one at x1. This needs positive sizes.
    const [x1, y1, z1] = [x + dx, y + dy, z + dz]
    this.face(
      [
        [x, y, z1],
        [x1, y, z1],
        [x1, y1, z1],
        [x, y1, z1],
      ],
      { ...look, fill: top },
    )
    this.face(
      [
        [x, y1, z],
        [x1, y1, z],
        [x1, y1, z1],
        [x, y1, z1],
      ],
      { ...look, fill: left },
    )
    this.face(
      [
        [x1, y, z],
        [x1, y1, z],
        [x1, y1, z1],
        [x1, y, z1],
      ],
      { ...look, fill: right },
    )
  }

  /** A round pipe with a light edge. */
  pipe(points: Point[], colour: string, width: number): void {
    // Three strokes on the same path, widest first, since each covers the middle of the one
    // before. A width of 7 gives a dark 11, the colour at 7 and a highlight of 1.75.
    this.line(points, { stroke: '#13232b', width: width + 4 })
    this.line(points, { stroke: colour, width })
    this.line(points, { stroke: '#fff', width: width / 4, opacity: 0.45 })
  }

  /** The mark of a building axis. */
  axis(from: Point, to: Point, name: string): void {
    this.line([from, to], { stroke: '#4a6672', width: 1.2, dash: '14 5 2 5' })
    const [cx, cy] = this.#at(to)
    this.#shapes.push(
      `<circle cx="${cx}" cy="${cy}" r="17" fill="#13232b" stroke="#4a6672" stroke-width="1.2"/>`,
      `<text x="${cx}" y="${cy + 6}" fill="#8ba3ad" font-family="Geist, Arial" font-size="17" text-anchor="middle">${name}</text>`,
    )
  }

  toString(): string {
    return this.#shapes.join('\n')
  }

  #add(tag: string, geometry: string, { fill, stroke, width = 1.4, dash, opacity }: Look): void {
    const attributes = { fill, stroke, 'stroke-width': width, 'stroke-dasharray': dash, opacity }
    // Attributes without a value are left out, so that the text "undefined" never gets into the
    // markup.
    const text = Object.entries(attributes).flatMap(([name, value]) =>
      value === undefined ? [] : [`${name}="${value}"`],
    )
    this.#shapes.push(
      `<${tag} ${geometry} ${text.join(' ')} stroke-linejoin="round" stroke-linecap="round"/>`,
    )
  }

  #project(points: Point[]): string {
    return points.map(point => this.#at(point).join(',')).join(' ')
  }

  #at([x, y, z]: Point): [number, number] {
    // With scale 45 and origin [690, 405], the point [12, 8, 0] lands at 690 + 4 × 0.866 × 45 =
    // 845.9 across and 405 + 10 × 45 = 855 down. Height is subtracted because SVG counts
    // downwards.
    const right = this.#origin[0] + (x - y) * Math.cos(Math.PI / 6) * this.#scale
    const down = this.#origin[1] + ((x + y) / 2 - z) * this.#scale
    return [Math.round(right * 10) / 10, Math.round(down * 10) / 10]
  }
}
