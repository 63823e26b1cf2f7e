import {
  type CalculationReply,
  type CalculationRequest,
  createEditorStore,
  type EditorStore,
  handleCalculationRequest,
} from '@marlox/ventilation-core'
import { afterEach, expect, test, vi } from 'vitest'
import { underlay } from '../../testing/projects.ts'
import { runCalculation } from './run-calculation.ts'

afterEach(() => vi.unstubAllGlobals())

type Answer = (request: CalculationRequest) => CalculationReply

const fail: Answer = ({ calculationRevision }) => ({ ok: false, calculationRevision, error: 'out of memory' })

/** A worker that answers as soon as the test has let go of the thread. */
function playWorker(answer: Answer) {
  const seen = { requests: [] as CalculationRequest[], ended: false }
  vi.stubGlobal(
    'Worker',
    class {
      onmessage?: (event: { data: CalculationReply }) => void
      postMessage(request: CalculationRequest) {
        seen.requests.push(request)
        queueMicrotask(() => this.onmessage?.({ data: answer(request) }))
      }
      terminate() {
        seen.ended = true
      }
    },
  )
  return seen
}

test.each<[string, Answer, (store: EditorStore) => unknown, boolean]>([
  [
    'a reply after a renaming',
    handleCalculationRequest,
    store => store.updateSystem('sys-p1', { name: 'П2' }),
    true,
  ],
  [
    'a reply after an edit',
    handleCalculationRequest,
    store => store.updateTerminal('n3', { airflowLps: 1 }),
    false,
  ],
  ['a failed worker', fail, () => {}, true],
  ['a failed worker after an edit', fail, store => store.addLayer(), false],
])('%s', async (_, answer, meanwhile, hasResult) => {
  const editor = createEditorStore()
  editor.getState().addUnderlay(underlay('plan'))
  const worker = playWorker(answer)
  const run = runCalculation(editor)
  meanwhile(editor.getState())
  const { systems, underlays } = editor.getState().project
  await run
  expect(editor.getState().project.result !== undefined).toBe(hasResult)
  expect(editor.getState().project).toMatchObject({ systems, underlays })
  expect(worker.ended).toBe(true)
  expect(JSON.stringify(worker.requests)).not.toContain('data:image')
})

test('fails when the page cannot calculate either', async () => {
  const editor = createEditorStore()
  editor.setState(({ project }) => ({ project: { ...project, scenarios: [] } }))
  playWorker(handleCalculationRequest)
  await expect(runCalculation(editor)).rejects.toThrow()
})
