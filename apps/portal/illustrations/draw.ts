/**
 * Draws the concept illustrations of the discipline pages into `public/images`:
 * `npx node apps/portal/illustrations/draw.ts`. The files are then reduced to a palette:
 * `mogrify -dither None -colors 255 public/images/*.png`.
 */
import { fileURLToPath } from 'node:url'
import { launchBrowser } from '@marlox/testing'
import { Axonometry, type Point } from './axonometry.ts'
import { DEPTH, drawColumns, drawGround, drawRoof, drawStorey, STOREY, WIDTH } from './building.ts'

/**
 * Colours in the order that box() expects: top, left, right. The glassy slab lets the services of
 * the storey below show through.
 */
const GLASS_SLAB = ['rgb(190 212 221 / 13%)', 'rgb(150 176 187 / 42%)', 'rgb(120 146 157 / 42%)']
const CONCRETE = ['rgb(147 164 177 / 82%)', '#76899a', '#5b6c7c']
const DUCT = ['#9bdcff', '#4fb2e2', '#2f86b2']

type Draw = (drawing: Axonometry) => void

/**
 * The key becomes the name of the PNG. The functions fix the painting order: lower floor before
 * upper floor, and the near columns after the contents that they stand in front of.
 */
const concepts: Record<string, Draw> = {
  'quenvar-vent-concept': drawing => {
    drawGround(drawing)
    for (const floor of [0, 1]) {
      drawStorey(drawing, floor, GLASS_SLAB)
      drawDucts(drawing, floor)
      drawColumns(drawing, floor)
    }
    drawRoof(drawing, undefined)
  },
  'quenvar-services-concept': drawing => {
    drawGround(drawing)
    for (const floor of [0, 1]) {
      drawStorey(drawing, floor, GLASS_SLAB)
      drawPipes(drawing, floor)
      drawColumns(drawing, floor)
    }
    drawRoof(drawing, undefined)
  },
  'quenvar-structure-concept': drawing => {
    drawGround(drawing)
    // The footings come after the ground, covering its grid, and before the storeys, whose lowest
    // slab then covers them.
    drawFoundation(drawing)
    for (const floor of [0, 1]) {
      drawStorey(drawing, floor, CONCRETE)
      drawColumns(drawing, floor)
    }
    drawRoof(drawing, '#d9b27d')
  },
}

/** A riser in the far corner, a trunk along the storey and branches with their outlets. */
function drawDucts(drawing: Axonometry, floor: number): void {
  const z = floor * STOREY
  const under = z + 1.95
  const edge = { stroke: '#12303f', width: 1 }
  // The riser is a full storey high, so on floor 0 it ends where the one on floor 1 begins.
  drawing.box([0.5, 2.6, z], [0.9, 0.9, STOREY], DUCT, edge)
  // The branches behind the trunk are drawn before it and those in front after it, otherwise the
  // far ones would lie over the trunk.
  for (const x of [3.2, 6.6, 10]) {
    drawing.box([x, 0.8, under + 0.1], [0.5, 1.8, 0.35], DUCT, edge)
    drawing.box([x - 0.15, 0.6, under - 0.05], [0.8, 0.5, 0.15], DUCT, edge)
  }
  // Starts at x = 1.4, where the riser ends (0.5 + 0.9), and runs to x = 11.
  drawing.box([1.4, 2.6, under], [9.6, 0.8, 0.55], DUCT, edge)
  for (const x of [3.2, 6.6, 10]) {
    drawing.box([x, 3.4, under + 0.1], [0.5, 2.6, 0.35], DUCT, edge)
    drawing.box([x - 0.15, 6, under - 0.05], [0.8, 0.6, 0.45], DUCT, edge)
    // Three dotted lines of air below the outlet, 0.8 long. The shifts keep them within the 0.5
    // width of the branch.
    for (const shift of [0.05, 0.25, 0.45]) {
      const from: Point = [x + shift, 6.3, under - 0.15]
      drawing.line([from, [x + shift, 6.3, under - 0.95]], { stroke: '#65caff', width: 2, dash: '2 7' })
    }
  }
}

/**
 * These constants must be initialised before the loop at the end of the module runs, because
 * drawPipes reads them when it is called.
 */
const COLD = '#7d9eff'
const DRAIN = '#62d3bd'
const HEAT = '#e69a6f'
const POWER = '#f3bd52'

function drawPipes(drawing: Axonometry, floor: number): void {
  const z = floor * STOREY
  const top = z + STOREY
  // The four risers span from this floor level to the next, so those of both floors join up. They
  // stand side by side along y, and the horizontal runs below start at the same x and y.
  drawing.pipe(
    [
      [0.6, 1, z],
      [0.6, 1, top],
    ],
    COLD,
    7,
  )
  drawing.pipe(
    [
      [0.6, 2, z],
      [0.6, 2, top],
    ],
    HEAT,
    7,
  )
  drawing.pipe(
    [
      [0.6, 3, z],
      [0.6, 3, top],
    ],
    DRAIN,
    11,
  )
  drawing.pipe(
    [
      [0.6, 4.2, z],
      [0.6, 4.2, top],
    ],
    POWER,
    5,
  )

  drawing.pipe(
    [
      [0.6, 4.2, z + 2.4],
      [11, 4.2, z + 2.4],
      [11, 0.3, z + 2.4],
      [11, 0.3, z + 1.2],
    ],
    POWER,
    5,
  )
  // Branches off the power run above at x = 5 and at the same height, then drops to 1.4 over the
  // floor.
  drawing.pipe(
    [
      [5, 4.2, z + 2.4],
      [5, 7.4, z + 2.4],
      [5, 7.4, z + 1.4],
    ],
    POWER,
    5,
  )

  drawing.pipe(
    [
      [0.6, 2, z + 0.25],
      [9.8, 2, z + 0.25],
    ],
    HEAT,
    6,
  )
  // The last radiator's branch is at 9.2 + 0.6 = 9.8, exactly where the heating run ends. Moving a
  // radiator may mean changing that run too.
  for (const x of [1.6, 5.4, 9.2]) {
    drawing.pipe(
      [
        [x + 0.6, 2, z + 0.25],
        [x + 0.6, 0.5, z + 0.25],
      ],
      HEAT,
      5,
    )
    // Six fins at a pitch of 0.22 make a radiator 5 × 0.22 + 0.15 = 1.25 wide, so the branch at
    // 0.6 meets it near its middle.
    for (let fin = 0; fin < 6; fin++) {
      drawing.box([x + fin * 0.22, 0.3, z + 0.2], [0.15, 0.18, 0.6], ['#ffd2b8', '#e69a6f', '#b46c45'])
    }
  }

  drawing.pipe(
    [
      [0.6, 3, z + 0.2],
      [8.4, 3, z + 0.2],
      [8.4, 6.6, z + 0.2],
    ],
    DRAIN,
    10,
  )
  drawing.pipe(
    [
      [0.6, 1, z + 0.5],
      [3, 1, z + 0.5],
      [3, 6.4, z + 0.5],
      [7.6, 6.4, z + 0.5],
    ],
    COLD,
    6,
  )
  // Drawn last to cover the cold pipe, which passes through the first box and ends inside the
  // second at x = 7.6.
  for (const x of [4.2, 7.4]) {
    drawing.box([x, 6.2, z], [0.9, 0.8, 0.75], ['#eef5f8', '#b9cbd2', '#8da2ab'], {
      stroke: '#49616c',
      width: 1,
    })
  }
}

/** Stepped footings under the columns and a beam that ties them. */
function drawFoundation(drawing: Axonometry): void {
  const earth = ['#d6bba8', '#a88a75', '#856a57']
  const edge = { stroke: '#3d3128', width: 1 }
  // The outer loop goes towards the viewer, so nearer footings cover farther ones. Within a
  // footing the steps go from the bottom up.
  for (const y of [0, 4, DEPTH]) {
    for (const x of [0, 4, 8, WIDTH]) {
      drawing.box([x - 0.9, y - 0.9, -2], [1.8, 1.8, 0.4], earth, edge)
      drawing.box([x - 0.55, y - 0.55, -1.6], [1.1, 1.1, 0.4], earth, edge)
      // The stem reaches from -1.2 to -0.3, the underside of the ground floor's slab.
      drawing.box([x - 0.25, y - 0.25, -1.2], [0.5, 0.5, 0.9], earth, edge)
    }
  }
}

function page(draw: Draw): string {
  // 45 pixels to the metre, with the model's origin at 690 across and 405 down.
  const drawing = new Axonometry(45, [690, 405])
  // Must run before the template below, which turns the shapes collected so far into text through
  // toString().
  draw(drawing)
  return `<body style="margin:0"><svg xmlns="http://www.w3.org/2000/svg" width="1536" height="1024">
<rect width="1536" height="1024" fill="#182b34"/>
${drawing}</svg>`
}

/**
 * Resolved from this module, so the working directory doesn't matter. The trailing slash makes the
 * file names resolve inside the folder.
 */
const images = new URL('../public/images/', import.meta.url)
const browser = await launchBrowser()
/**
 * The viewport has the size of the SVG, because the screenshot takes in just the viewport.
 */
const sheet = await browser.newPage({ viewport: { width: 1536, height: 1024 } })
for (const [name, draw] of Object.entries(concepts)) {
  await sheet.setContent(page(draw))
  await sheet.screenshot({ path: fileURLToPath(new URL(`${name}.png`, images)) })
}
await browser.close()
