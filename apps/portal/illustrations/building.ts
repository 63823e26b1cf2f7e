/*
 * Draws a two-storey house in parts onto an Axonometry that the caller passes in. The parts share
 * the measures in metres below, with the origin at the far corner and the ground floor at height
 * 0. They keep no state of their own, and what is drawn later covers what is there already. So the
 * ground comes first, then for each floor the storey, its contents and the near columns, and the
 * roof last.
 */
import type { Axonometry, Look, Point } from './axonometry.ts'

/**
 * The concepts place ducts, pipes and footings by fixed coordinates within these measures, so a
 * change here doesn't move all of them along.
 */
export const WIDTH = 12
export const DEPTH = 8
export const STOREY = 3.1
/** How high the roof is lifted off the upper storey. */
const LIFT = 1.5

const EDGE = '#9fb6c0'
const THIN: Look = { stroke: EDGE, width: 1.1, opacity: 0.75 }

export function drawGround(drawing: Axonometry): void {
  // One loop draws both directions of the grid: 21 lines of constant x, and 16 of constant y,
  // because the depth stops at 12.
  for (let step = -3; step <= 17; step++) {
    drawing.line(
      [
        [step, -3, 0],
        [step, 12, 0],
      ],
      { stroke: '#223b46', width: 1 },
    )
    if (step <= 12)
      drawing.line(
        [
          [-3, step, 0],
          [17, step, 0],
        ],
        { stroke: '#223b46', width: 1 },
      )
  }
  for (const [index, x] of [0, 4, 8, WIDTH].entries()) {
    drawing.axis([x, DEPTH, 0], [x, DEPTH + 2.6, 0], String(index + 1))
  }
  // The index picks the letter, so this list must not be longer than the string of letters.
  for (const [index, y] of [0, 4, DEPTH].entries()) {
    drawing.axis([WIDTH, y, 0], [WIDTH + 2.6, y, 0], 'АБВ'[index]!)
  }
}

/** A floor with the two walls behind it; the near walls are cut away. */
export function drawStorey(drawing: Axonometry, floor: number, slab: readonly string[]): void {
  const z = floor * STOREY
  // The slab hangs below the floor level: its top is at z, and contents can stand at z itself. It
  // juts out 0.2 beyond the building on every side.
  drawing.box([-0.2, -0.2, z - 0.3], [WIDTH + 0.4, DEPTH + 0.4, 0.3], slab, THIN)
  // Walls end at the underside of the next slab. On floor 0 that is 3.1 - 0.3 = 2.8.
  const top = z + STOREY - 0.3
  const wall: Look = { ...THIN, fill: 'rgb(170 200 212 / 8%)' }
  drawing.face(
    [
      [0, 0, z],
      [0, DEPTH, z],
      [0, DEPTH, top],
      [0, 0, top],
    ],
    wall,
  )
  drawing.face(
    [
      [0, 0, z],
      [WIDTH, 0, z],
      [WIDTH, 0, top],
      [0, 0, top],
    ],
    wall,
  )
  const glass: Look = { ...THIN, fill: 'rgb(196 226 238 / 16%)' }
  for (const y of [1, 5]) {
    drawing.face(
      [
        [0, y, z + 0.9],
        [0, y + 2, z + 0.9],
        [0, y + 2, z + 2.2],
        [0, y, z + 2.2],
      ],
      glass,
    )
  }
  for (const x of [1.2, 5, 8.8]) {
    drawing.face(
      [
        [x, 0, z + 0.9],
        [x + 2, 0, z + 0.9],
        [x + 2, 0, z + 2.2],
        [x, 0, z + 2.2],
      ],
      glass,
    )
  }
  // A partition across the storey, only 1.1 high so that it doesn't hide what is behind it.
  drawing.face(
    [
      [6, 0, z],
      [6, 5, z],
      [6, 5, z + 1.1],
      [6, 0, z + 1.1],
    ],
    { ...THIN, fill: 'rgb(170 200 212 / 10%)', opacity: 0.6 },
  )
}

/** The columns that stand at the near edges. */
export function drawColumns(drawing: Axonometry, floor: number): void {
  const z = floor * STOREY
  const places: [number, number][] = [
    [0, DEPTH],
    [4, DEPTH],
    [8, DEPTH],
    [WIDTH, 0],
    [WIDTH, 4],
    [WIDTH, DEPTH],
  ]
  // Places are column centres, hence the shift by 0.13, half of the column's 0.26.
  for (const [x, y] of places) {
    drawing.box([x - 0.13, y - 0.13, z], [0.26, 0.26, STOREY - 0.3], ['#b9cbd2', '#8299a3', '#677e88'], {
      opacity: 0.8,
    })
  }
}

export function drawRoof(drawing: Axonometry, timber: string | undefined): void {
  // The walls of the upper storey end at 5.9, so with the lift the eaves are at 7.4 and the ridge
  // at 9.9.
  const eave = 2 * STOREY + LIFT - 0.3
  const ridge = eave + 2.5
  const [near, far, left, right] = [DEPTH + 0.6, -0.6, -0.6, WIDTH + 0.6]
  const middle = DEPTH / 2
  // Knows just two heights: the ridge exactly at the middle and the eaves at any other y. It is
  // right for the roof's edges but not for points along the slope.
  const slope = (x: number, y: number): Point => [x, y, y === middle ? ridge : eave]
  const skin: Look = { ...THIN, fill: timber ? 'rgb(207 169 120 / 12%)' : 'rgb(170 200 212 / 7%)' }
  for (const [x, y] of [
    [0, DEPTH],
    [WIDTH, 0],
    [WIDTH, DEPTH],
    [0, 0],
  ] as const) {
    drawing.line(
      [
        [x, y, 2 * STOREY - 0.3],
        [x, y, eave],
      ],
      { stroke: EDGE, width: 1, dash: '3 6', opacity: 0.6 },
    )
  }
  // The far slope goes under the timber, the near slope and the gable over it. Their fills are
  // translucent, so the trusses remain visible.
  drawing.face([slope(left, far), slope(right, far), slope(right, middle), slope(left, middle)], skin)
  if (timber) {
    for (let x = 0; x <= WIDTH; x += 2) {
      // The path returns to its first point, which adds the tie beam at the height of the eaves.
      const truss: Point[] = [slope(x, far), slope(x, middle), slope(x, near), slope(x, far)]
      drawing.line(truss, { stroke: timber, width: 5 })
      drawing.line([[x, middle, eave], slope(x, middle)], { stroke: timber, width: 4 })
      // The struts end at 8.65 + 0.1 = 8.75, just below the rafter, which is at about 8.81 there.
      for (const y of [middle / 2, middle * 1.5]) {
        drawing.line(
          [
            [x, middle, eave],
            [x, y, (eave + ridge) / 2 + 0.1],
          ],
          { stroke: timber, width: 3 },
        )
      }
    }
    drawing.line([slope(left, middle), slope(right, middle)], { stroke: timber, width: 6 })
  }
  drawing.face([slope(left, near), slope(right, near), slope(right, middle), slope(left, middle)], skin)
  drawing.face([slope(right, far), slope(right, near), slope(right, middle)], skin)
}
