import { SECTION_MESSAGES } from './messages.ts'
import type { SectionNumbers } from './section-numbers.ts'

/**
 * One spacing of the floor, in metres: x from the supply axis to the return axis, y upward from the plane that the
 * pipes lie on. Cell `row * columns + column` lies between the nodes of these numbers and the next ones.
 */
export interface Mesh {
  xNodes: number[]
  yNodes: number[]
  columns: number
  rows: number
  topScreedRow: number
  /** The step around the pipes. */
  fineStep: number
}

const MOST_CELLS_OF_STRETCH = 2000
const MOST_CELLS = 250_000

/** Equal cells no larger than the step, both ends included. */
function meshNodes(from: number, to: number, step: number): number[] {
  const cells = Math.max(1, Math.ceil((to - from) / step - 1e-9))
  if (!(cells <= MOST_CELLS_OF_STRETCH)) throw new Error(SECTION_MESSAGES[2])
  return Array.from({ length: cells + 1 }, (_, index) => from + ((to - from) * index) / cells)
}

/** Where the layers end, m. */
export function layerLevels(floor: SectionNumbers) {
  const slabTop = -floor.insulationMm / 1000
  const slabBottom = slabTop - floor.slabMm / 1000
  const screedTop = floor.screedMm / 1000
  const supportTop = screedTop + floor.supportMm / 1000
  return {
    bottom: slabBottom - floor.underSlabMm / 1000,
    slabBottom,
    slabTop,
    screedTop,
    supportTop,
    surface: supportTop + floor.coveringMm / 1000,
  }
}

export function buildMesh(floor: SectionNumbers): Mesh {
  const { pipeDiameterMm, pipeWallMm, spacingMm, screedMm, meshFactor } = floor
  const pipeFits = pipeDiameterMm > 2 * pipeWallMm && screedMm > pipeDiameterMm && spacingMm > pipeDiameterMm
  if (!(pipeFits && pipeWallMm > 0 && meshFactor > 0)) throw new Error(SECTION_MESSAGES[1])

  const spacing = spacingMm / 1000
  const radius = pipeDiameterMm / 2000
  const fineStep = Math.min(0.00025, pipeWallMm / 8000) * meshFactor
  const bandWidth = Math.min(radius + 0.002, spacing / 2 - 0.0001)
  const band = meshNodes(0, bandWidth, fineStep)
  const xNodes = [
    ...band,
    ...meshNodes(bandWidth, spacing - bandWidth, 0.002 * meshFactor).slice(1),
    ...band
      .map(x => spacing - x)
      .reverse()
      .slice(1),
  ]

  const { bottom, slabBottom, slabTop, screedTop, supportTop, surface } = layerLevels(floor)
  const yNodes = [bottom]
  const addLayer = (from: number, to: number, step: number) => {
    if (to > from) yNodes.push(...meshNodes(from, to, step).slice(1))
  }
  addLayer(bottom, slabBottom, 0.004 * meshFactor)
  addLayer(slabBottom, slabTop, 0.008 * meshFactor)
  addLayer(slabTop, 0, 0.004 * meshFactor)
  addLayer(0, 2 * radius, fineStep)
  addLayer(2 * radius, screedTop, 0.002 * meshFactor)
  const topScreedRow = yNodes.length - 2
  addLayer(screedTop, supportTop, 0.002 * meshFactor)
  addLayer(supportTop, surface, 0.002 * meshFactor)

  const columns = xNodes.length - 1
  const rows = yNodes.length - 1
  if (columns * rows > MOST_CELLS) throw new Error(SECTION_MESSAGES[3])
  return { xNodes, yNodes, columns, rows, topScreedRow, fineStep }
}

export function cellSize(nodes: number[], index: number): number {
  return nodes[index + 1]! - nodes[index]!
}

export function cellCentre(nodes: number[], index: number): number {
  return (nodes[index]! + nodes[index + 1]!) / 2
}
