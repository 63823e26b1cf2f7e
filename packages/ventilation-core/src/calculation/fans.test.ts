import { expect, it } from 'vitest'
import { createDefaultProject, DEFAULT_SCENARIO } from '../document/default-project.ts'
import type { CalculationScenario } from '../document/types.ts'
import { at, drawLine, node, openEditor } from '../testing/projects.ts'
import { selectFans } from './fans.ts'

const project = createDefaultProject()
const dutyOf = (flowM3s: number, pressurePa: number) => new Map([['sys-p1', { flowM3s, pressurePa }]])

it.each<[CalculationScenario['fanCriterion'], number, number, string, number, number, number, boolean]>([
  ['power', 0.54, 97.36, 'DF-400', 0.46375, 106.0, 119.5, true],
  // The slowest at which its curve, which ends at 0.8 m³/s, still reaches the flow.
  ['price', 0.54, 97.36, 'DF-315', 0.675, 123.0, 209.1, true],
  ['best-efficiency', 0.54, 97.36, 'DF-400', 0.60125, 249.7, 223.6, true],
  ['power', 0, 80, 'DF-315', 0.5, 155, 48.75, true],
  ['price', 0.8, 260, 'DF-315', 1, 270, 680, true],
  ['price', 0.81, 260, 'DF-400', 0.725, 277.6, 445.2, true],
  ['power', 1.404, 100, 'DF-500', 0.55, 104.9, 473.4, true],
  ['power', 5, 100, 'DF-500', 1, 320, 2880, false],
  ['power', 0.54, 2000, 'DF-500', 1, 1120, 1350, false],
])(
  'by %s, %f m³/s at %f Pa gets %s',
  (fanCriterion, flowM3s, requiredPa, designation, ratio, pressurePa, powerW, areSufficient) => {
    const scenario = { ...DEFAULT_SCENARIO, fanCriterion }
    expect(selectFans(project, dutyOf(flowM3s, requiredPa), scenario)).toMatchObject({
      areSufficient,
      fanResults: [
        {
          designation,
          flowM3s,
          speedRatio: expect.closeTo(ratio, 9),
          pressurePa: expect.closeTo(pressurePa, 1),
          powerW: expect.closeTo(powerW, 1),
        },
      ],
    })
  },
)

it.each([
  [0, []],
  [2, ['exact', 'exact']],
  [3, ['best-found', 'best-found', 'best-found']],
])('gives each of %i slots a fan', (count, statuses) => {
  const fanSlots = Array.from({ length: count }, (_, index) => ({
    ...project.fanSlots[0]!,
    id: `slot-${index}`,
  }))
  const { fanResults } = selectFans({ fanSlots, nodes: [] }, dutyOf(0.5, 100), DEFAULT_SCENARIO)
  expect(fanResults.map(fan => fan.status)).toEqual(statuses)
})

it('chooses for each system by its own duty, and nothing where no air moves', () => {
  const source = (systemId: string) => node(`source-${systemId}`, at(0, 0), { systemId, kind: 'source' })
  const nodes = [source('sys-v1'), { ...source('sys-v1'), id: 'second' }, source('idle')]
  const duties = new Map([
    ['sys-p1', { flowM3s: 0.54, pressurePa: 97.36 }],
    ['sys-v1', { flowM3s: 1.404, pressurePa: 100 }],
    ['idle', { flowM3s: 0, pressurePa: 80 }],
  ])
  const fanSlots = [{ ...project.fanSlots[0]!, id: 'of-a-system-without-ducts', systemId: 'gone' }]
  const chosen = (slots: typeof fanSlots) =>
    selectFans({ fanSlots: slots, nodes }, duties, DEFAULT_SCENARIO).fanResults.map(
      ({ slotId, designation }) => `${slotId} ${designation}`,
    )
  expect(chosen([...fanSlots, ...project.fanSlots])).toEqual(['fan-slot-1 DF-400', 'source-sys-v1 DF-500'])
  expect(chosen(fanSlots)).toEqual(['source-sys-v1 DF-500'])
})

it('finds a fan for the network of a new system, after the last one went with its objects', () => {
  const editor = openEditor()
  editor.addSystem()
  editor.removeSystem('sys-p1', 'delete')
  editor.addSource(at(0, 0))
  editor.addTerminal(at(5, 0))
  drawLine(editor, at(0, 0), at(5, 0))
  editor.calculate()
  expect(editor.project.result!.fanResults).toMatchObject([{ designation: 'DF-315' }])
})
