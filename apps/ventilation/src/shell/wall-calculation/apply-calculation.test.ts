import { createEditorStore } from '@marlox/ventilation-core'
import { expect, test } from 'vitest'
import { walledOffice } from '../../testing/projects.ts'
import { calculateWallEnvelope } from '../../wall-calculator/engine/calculate-wall-envelope.ts'
import { defaultWallInput } from '../../wall-calculator/reference/default-input.ts'
import { wallCalculation } from '../../wall-calculator/wall-calculation.ts'
import { applyCalculation } from './apply-calculation.ts'

test('walls that refuse the change say why', () => {
  const office = walledOffice()
  const walls = office.building!.walls.map(wall => ({ ...wall, heightM: 1 }))
  const project = { ...office, building: { ...office.building!, walls } }
  const store = createEditorStore()
  store.setState({ project, selectedIds: [walls[2]!.id] })
  const input = defaultWallInput()
  const calculation = wallCalculation({ input, result: calculateWallEnvelope(input) })

  expect(applyCalculation(store.getState(), calculation, true)).toEqual({
    ok: false,
    message: 'Расчёт не применён. Стена меньше размещённого окна',
  })
  expect(store.getState().project).toBe(project)
})
