/**
 * How editing and calculating grow with the network, beside a deep copy of the same document; what 50 edits keep
 * in memory when the project holds a large plan; and the preview of a wall among 300.
 */
import { randomBytes } from 'node:crypto'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import {
  buildBuildingGeometry,
  createEditorStore,
  drawWall,
  type EditorStore,
  handleCalculationRequest,
  type ProjectFile,
} from '@marlox/ventilation-core'
import {
  at,
  duct,
  node,
  projectWith,
  underlay,
} from '../../packages/ventilation-core/src/testing/projects.ts'
import { medianMs } from '../timing.ts'

const DUCT_COUNTS = [500, 5_000, 20_000]
const PLAN = underlay('plan', {
  dataUrl: `data:image/png;base64,${randomBytes(15_000_000).toString('base64')}`,
})

/** Storeys of 500 ducts on one riser: a main with 25 branches, each of which feeds nine terminals. */
function tower(ductCount: number): ProjectFile {
  const nodes = [node('source', at(0, 0, 0), { kind: 'source' })]
  const segments: ProjectFile['segments'] = []
  function extend(fromId: string, x: number, y: number, z: number, isTerminal = false): string {
    const id = `n${nodes.length}`
    if (segments.length === ductCount) return id
    nodes.push(node(id, at(x, y, z), isTerminal ? { kind: 'supply', airflowLps: 10 } : {}))
    segments.push(duct(`${fromId}-${id}`))
    return id
  }
  let riser = 'source'
  for (let z = 3; segments.length < ductCount; z += 3) {
    riser = extend(riser, 0, 0, z)
    let main = riser
    for (let x = 3; x <= 75; x += 3) {
      main = extend(main, x, 0, z)
      let branch = extend(main, x, 1, z)
      for (let y = 2; y <= 18; y += 2) {
        branch = extend(branch, x, y, z)
        extend(branch, x + 1, y, z, true)
      }
    }
  }
  return projectWith({ nodes, segments, underlays: [PLAN] })
}

function open(project: ProjectFile): () => EditorStore {
  const { getState } = createEditorStore()
  getState().setProject(project)
  return getState
}

/** With lists of which no index is remembered, as after the edit before or in a new worker. */
function unindexed(project: ProjectFile): ProjectFile {
  return { ...project, nodes: [...project.nodes], segments: [...project.segments] }
}

const EDITS: Record<string, (editor: () => EditorStore, id: string) => void> = {
  'change a duct': (editor, id) => editor().updateSegment(id, { insulationMm: 20 }),
  'add a terminal': editor => editor().addTerminal(at(-5, -5)),
  'move a duct': (editor, id) => editor().moveSelection({ selectionIds: [id], delta: at(0.1, 0, 0) }),
  'delete a duct'(editor, id) {
    editor().setSelected(id)
    editor().deleteSelected()
  },
  'two clicks across ducts'(editor) {
    editor().addLinePoint(at(2, 3))
    editor().addLinePoint(at(10, 3))
    editor().finishLine()
  },
}

const towers = DUCT_COUNTS.map(tower)
function row(name: string, measureMs: (project: ProjectFile) => number): void {
  console.log(name.padEnd(44) + towers.map(project => measureMs(project).toFixed(1).padStart(9)).join(''))
}

console.log(
  'ms, at so many ducts (aims at 5000)'.padEnd(44) +
    DUCT_COUNTS.map(count => `${count}`.padStart(9)).join(''),
)
row('deep copy of the document', project => medianMs(() => structuredClone(project), 5))
for (const [name, edit] of Object.entries(EDITS)) {
  row(`${name} and undo (5)`, project => {
    const { getState: editor, setState } = createEditorStore()
    return medianMs(() => {
      setState({ project: unindexed(project) })
      edit(editor, project.segments[100]!.id)
      editor().undo()
    })
  })
}
row('calculation with clashes (300)', project =>
  medianMs(() => {
    const reply = handleCalculationRequest({ project: unindexed(project), calculationRevision: 0 })
    if (!reply.ok) throw new Error(reply.error)
  }, 5),
)
row('opening a file', project => medianMs(() => open(project), 5))

setFlagsFromString('--expose-gc')
const collectGarbage: () => void = runInNewContext('gc')
function heldMb(): number {
  collectGarbage()
  const { heapUsed, external } = process.memoryUsage()
  return (heapUsed + external) / 1e6
}

const edited = open(towers[1]!)
const beforeMb = heldMb()
const edits = Object.values(EDITS)
for (let step = 0; edited().history.length < 50; step++)
  edits[step % edits.length]!(edited, edited().project.segments[step * 50]!.id)
console.log(
  `\n${edited().history.length} edits with a plan of 20 MB hold ${(heldMb() - beforeMb).toFixed(1)} MB more (aim 50)`,
)

// A lattice of rooms, 4 m square, with a window in every wall.
const plan = open(projectWith({}))
for (let line = 0; line <= 12; line++) {
  for (const ends of [
    [at(0, line * 4), at(48, line * 4)],
    [at(line * 4, 0), at(line * 4, 48)],
  ]) {
    for (const point of ends) plan().addWallPoint(point)
    plan().finishWall()
  }
}
for (const { id: wallId } of plan().project.building!.walls) {
  const size = { startOffsetM: 0.5, sillHeightM: 0.9, widthMm: 1200, heightMm: 1500 }
  plan().addWallOpening({ id: `window-${wallId}`, kind: 'window', wallId, ...size })
}
const { project } = plan()
let pointerX = 20
const previewMs = medianMs(() => {
  pointerX += 0.01
  const stroke = { start: at(2, 2), end: at(pointerX, 2) }
  const run = drawWall(project, project.floors[0]!, stroke, { thicknessMm: 250, alignment: 'center' })
  if (run.createdWallIds.length === 0) throw new Error('The stroke must make walls.')
  buildBuildingGeometry(run.building, run.floors)
})
const { walls, openings } = project.building!
console.log(
  `wall preview among ${walls.length} walls with ${openings!.length} windows: ${previewMs.toFixed(1)} ms (aim 16)`,
)
