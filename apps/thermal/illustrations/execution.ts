/*
 * Composes the pictures of wall constructions as strings of SVG, mostly from the boxes and
 * dimension lines of solids.ts. SVG paints in document order, so each function lists what is
 * farther away or gets covered first and the dimensions last. The table at the end ties each
 * function to a file name; the drawing script calls them without arguments.
 */
import { box, dimension, INK } from './solids.ts'

const WOOD = '#e2c08d'
const WOOL = '#f3dfa4'
const BRICK = '#d7a488'
const MORTAR = '#dcd8cf'
const CONCRETE = '#cfccc4'

function solid(): string {
  return box([0, 0, 0], 330, 250, 130, CONCRETE, 'pores')
}

/**
 * The step runs from the left edge of one stud to that of the next, so the wool between them is
 * 140 - 26 = 114 wide.
 */
const STUDS = { width: 26, step: 140, count: 4, height: 250, depth: 90, plate: 22 }

/**
 * The z moves the whole wall back, which makes room for something in front of it.
 */
function framedWall(z = 0): string {
  const { width, step, count, height, depth, plate } = STUDS
  const length = step * (count - 1) + width
  // The bottom plate comes first, as the studs and the wool stand on its top face. From there the
  // parts go left to right, each front covering the right face of its neighbour.
  const parts = [box([0, 0, z], length, plate, depth, WOOD, 'grain-across')]
  for (let index = 0; index < count; index++) {
    const x = index * step
    parts.push(box([x, plate, z], width, height, depth, WOOD, 'grain'))
    // No wool follows the last stud. The wool ends 26 below the tops of the studs.
    if (index < count - 1)
      parts.push(box([x + width, plate, z], step - width, height - 26, depth, WOOL, 'wool'))
  }
  return parts.join('')
}

function frame(): string {
  const { width, step } = STUDS
  return (
    framedWall() +
    dimension([step, -22, 0], [step + width, -22, 0], 'Ширина стойки', [0, 30]) +
    dimension([step * 2, -22, 0], [step * 3, -22, 0], 'Шаг стоек', [0, 30])
  )
}

function frameCross(): string {
  const bar = { height: 24, depth: 44, step: 96 }
  const length = STUDS.step * 3 + STUDS.width
  // The bars start at heights 32, 128 and 224 and take up the depth from 0 to 44. The wall begins
  // right behind them at 44, so it has to be painted first.
  const bars = [0, 1, 2].map(index =>
    box([0, 32 + index * bar.step, 0], length, bar.height, bar.depth, WOOD, 'grain-across'),
  )
  // Must match the 32 in the position of the bars, or the dimensions move off them.
  const lowest = 32
  // 32 + 192 + 24 = 248, the top of the upper bar, where its depth is measured along z.
  const highest = lowest + 2 * bar.step + bar.height
  return (
    framedWall(bar.depth) +
    bars.join('') +
    dimension([-18, lowest, 0], [-18, lowest + bar.height, 0], 'Ширина', [-12, 5]) +
    dimension([-16, highest, 0], [-16, highest, bar.depth], 'Высота (толщина)', [-16, -4])
  )
}

function masonry(): string {
  const unit = { width: 120, height: 58, joint: 9, depth: 110 }
  const rows = 4
  // Three whole stones and two joints: 378.
  const length = 3 * unit.width + 2 * unit.joint
  const parts: string[] = []
  for (let row = 0; row < rows; row++) {
    const y = row * (unit.height + unit.joint)
    // A joint belongs to the row above it; the lowest row stands on the ground.
    if (row > 0) parts.push(box([0, y - unit.joint, 0], length, unit.joint, unit.depth, MORTAR))
    let x = 0
    // Odd rows open with half a stone to shift the vertical joints; the update then returns to the
    // full width. Such a row runs 0–60, 69–189, 198–318 and 327–378, the last stone being cut to
    // 51 by the length of the wall.
    for (let width = row % 2 ? unit.width / 2 : unit.width; x < length; width = unit.width) {
      const end = Math.min(x + width, length)
      parts.push(box([x, y, 0], end - x, unit.height, unit.depth, BRICK))
      // A joint is laid only where another stone follows, so none sticks out at the right end.
      if (end + unit.joint < length) parts.push(box([end, y, 0], unit.joint, unit.height, unit.depth, MORTAR))
      x = end + unit.joint
    }
  }
  // With 67 to a row, the marked horizontal joint lies between the second and third rows, from 125
  // to 134.
  const second = unit.height + unit.joint
  const left = unit.width + unit.joint
  return (
    parts.join('') +
    dimension([left, -18, 0], [left + unit.width, -18, 0], 'Длина камня', [0, 28]) +
    dimension([2 * left - unit.joint, -18, 0], [2 * left, -18, 0], 'Вертикальный шов', [14, 5]) +
    dimension([-16, 0, 0], [-16, unit.height, 0], 'Высота камня', [-12, 5]) +
    dimension([-16, second + unit.height, 0], [-16, 2 * second, 0], 'Горизонтальный шов', [-12, 5])
  )
}

function log(): string {
  const radius = 62
  const groove = 66
  // Two circles of radius 62 at this distance, about 105, cross in a chord exactly 66 wide, the
  // groove between the logs.
  const rise = 2 * Math.sqrt(radius ** 2 - (groove / 2) ** 2)
  const body = { x: 250, y: -120 }
  // These are raw SVG coordinates, where up is negative, unlike the points given to dimension.
  const centres = [0, 1, 2].map(index => -index * rise)
  // Each trunk is a thick line in ink under a wood one 3 units thinner, which leaves an outline of
  // 1.5 on either side.
  const bodies = centres.map(
    y =>
      `<circle cx="${body.x}" cy="${y + body.y}" r="${radius}" stroke="${INK}" stroke-width="3"/>` +
      `<path d="M0 ${y}l${body.x} ${body.y}" stroke="${INK}" stroke-width="${2 * radius + 3}"/>` +
      `<path d="M0 ${y}l${body.x} ${body.y}" stroke="${WOOD}" stroke-width="${2 * radius}" stroke-linecap="round"/>` +
      `<path d="M0 ${y - 30}l${body.x} ${body.y}M14 ${y + 24}l${body.x} ${body.y}" stroke="#b08a58" stroke-width="1"/>`,
  )
  // The cut ends are painted after all the trunks to cover the round caps at their near side.
  const ends = centres.map(
    y =>
      `<circle cy="${y}" r="${radius}" fill="#edd3a8" stroke="${INK}" stroke-width="1.4"/>` +
      [44, 27, 11].map(r => `<circle cy="${y}" r="${r}" fill="none" stroke="#b08a58"/>`).join(''),
  )
  // The groove lies halfway between two centres: plus seam for dimension, minus seam in the raw
  // paths. Its label takes two lines, so it is written separately.
  const seam = rise / 2
  return (
    bodies.join('') +
    ends.join('') +
    dimension([-radius, -radius - 16, 0], [radius, -radius - 16, 0], 'Диаметр бревна', [0, 28]) +
    dimension([-groove / 2, seam, 0], [groove / 2, seam, 0], '', [0, 0]) +
    `<path d="M${-groove / 2} ${-seam}H${-radius - 22}" stroke="#236f9c" stroke-width="1.2"/>` +
    `<text x="${-radius - 30}" y="${-seam - 4}" text-anchor="end">Ширина</text>` +
    `<text x="${-radius - 30}" y="${-seam + 16}" text-anchor="end">межвенцового паза</text>`
  )
}

/** The pictures of the execution wizard by the names of their files. */
export const EXECUTION_DRAWINGS = { solid, frame, 'frame-cross': frameCross, masonry, log }
