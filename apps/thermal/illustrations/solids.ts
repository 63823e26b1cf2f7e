/** Drawing of solids in oblique projection, as parts of an SVG. Lengths are in its units; y points up, z away. */
type Point = readonly [x: number, y: number, z: number]

export const INK = '#263a43'
/**
 * Share of a depth that goes to the right, and below it the share that goes up: 100 away is drawn
 * as 62 right and 36 up.
 */
const DEPTH_X = 0.62
const DEPTH_Y = 0.36

/**
 * SVG counts y downwards, hence the minus signs: the point 10, 20, 100 lands at 72, -56.
 */
function project([x, y, z]: Point): [number, number] {
  return [x + z * DEPTH_X, -y - z * DEPTH_Y]
}

function pointList(points: readonly Point[]): string {
  return points
    .map(point =>
      project(point)
        .map(value => value.toFixed(1))
        .join(','),
    )
    .join(' ')
}

/**
 * The share is the percentage of ink mixed in; box uses 4 for the top and 16 for the right side,
 * so the side looks darker.
 */
function shade(color: string, share: number): string {
  return `color-mix(in srgb, ${INK} ${share}%, ${color})`
}

/** A box with its front, top and right faces; a pattern goes over the front. */
export function box(
  [x, y, z]: Point,
  width: number,
  height: number,
  depth: number,
  color: string,
  pattern?: string,
) {
  // The given point is the near lower left corner. The left, bottom and back faces are hidden in
  // this projection and are not drawn.
  const far = z + depth
  const right = x + width
  const top = y + height
  const face = (points: readonly Point[], fill: string) =>
    `<polygon points="${pointList(points)}" fill="${fill}" stroke="${INK}" stroke-width="1.4" stroke-linejoin="round"/>`
  // Used twice when there is a pattern: first filled with the colour, then with the pattern, whose
  // gaps let the colour through.
  const front: Point[] = [
    [x, y, z],
    [right, y, z],
    [right, top, z],
    [x, top, z],
  ]
  return (
    face(
      [
        [x, top, z],
        [right, top, z],
        [right, top, far],
        [x, top, far],
      ],
      shade(color, 4),
    ) +
    face(
      [
        [right, y, z],
        [right, top, z],
        [right, top, far],
        [right, y, far],
      ],
      shade(color, 16),
    ) +
    face(front, color) +
    (pattern ? face(front, `url(#${pattern})`) : '')
  )
}

/** A dimension between two points of the drawing with its name beside the middle. */
export function dimension(from: Point, to: Point, name: string, offset: readonly [number, number]): string {
  const [x1, y1] = project(from)
  const [x2, y2] = project(to)
  // The two points must not fall together in the projection, as the length divides below.
  const length = Math.hypot(x2 - x1, y2 - y1)
  // The line's direction turned by a right angle and scaled to 6, so a tick reaches 6 to either
  // side: a horizontal line gets upright ticks 12 long.
  const [tickX, tickY] = [(-(y2 - y1) / length) * 6, ((x2 - x1) / length) * 6]
  const tick = (x: number, y: number) => `M${x - tickX} ${y - tickY}L${x + tickX} ${y + tickY}`
  // The text grows away from the line: a name moved right starts at its point, one moved left ends
  // there, and one moved only up or down is centred.
  const anchor = offset[0] > 0 ? 'start' : offset[0] < 0 ? 'end' : 'middle'
  return (
    `<path d="M${x1} ${y1}L${x2} ${y2}${tick(x1, y1)}${tick(x2, y2)}" stroke="#236f9c" stroke-width="1.6" fill="none"/>` +
    `<text x="${(x1 + x2) / 2 + offset[0]}" y="${(y1 + y2) / 2 + offset[1]}" text-anchor="${anchor}">${name}</text>`
  )
}

/**
 * Goes into the defs of the page once; the ids are the names that box takes as its pattern. The
 * tiles are measured in units of the drawing, so they keep their size on a box of any size.
 */
export const patterns = `
  <pattern id="wool" width="24" height="16" patternUnits="userSpaceOnUse">
    <path d="M0 12c6 0 6-8 12-8s6 8 12 8" fill="none" stroke="#b98f3a" stroke-width="1.2"/>
  </pattern>
  <pattern id="grain" width="9" height="60" patternUnits="userSpaceOnUse">
    <path d="M3 0v60M7 10v30" fill="none" stroke="#b08a58" stroke-width=".8"/>
  </pattern>
  <pattern id="grain-across" width="60" height="9" patternUnits="userSpaceOnUse">
    <path d="M0 3h60M10 7h30" fill="none" stroke="#b08a58" stroke-width=".8"/>
  </pattern>
  <pattern id="pores" width="22" height="22" patternUnits="userSpaceOnUse">
    <circle cx="5" cy="6" r="1.6" fill="#9a968c"/><circle cx="16" cy="14" r="1.2" fill="#9a968c"/>
    <circle cx="9" cy="18" r=".9" fill="#9a968c"/>
  </pattern>`
