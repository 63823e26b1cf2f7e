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
import { roomLattice, tower } from '../../packages/ventilation-core/src/testing/large-projects.ts'
import { at, underlay } from '../../packages/ventilation-core/src/testing/projects.ts'
import { medianMs } from '../timing.ts'

const DUCT_COUNTS = [500, 5_000, 20_000]
const PLAN = underlay('plan', {
  dataUrl: `data:image/png;base64,${randomBytes(15_000_000).toString('base64')}`,
})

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

const towers = DUCT_COUNTS.map(count => ({ ...tower(count), underlays: [PLAN] }))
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

const project = roomLattice(12)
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
