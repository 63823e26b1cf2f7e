import { createDefaultProject } from '@marlox/ventilation-core'
import { expect, it } from 'vitest'
import { at, openDesk } from '../../testing/desk.ts'
import { cutAt } from '../../testing/drawings.ts'

/** The view shows 30 by 20 m, and the default top plane lies at 3.1 m. */
const TOP_CORNER = at(30 * 0.24, 20 * 0.2, 3.1)

function topPlaneInHand() {
  const desk = openDesk()
  desk.command('sectionPlaneSettings')
  desk.click(desk.screen(TOP_CORNER, 9, -9))
  return { desk, lifted: (px: number) => desk.screen(TOP_CORNER, 9, -9 - px) }
}

it('shows the planes in the move tool, grabs nothing else, and returns to the tool from before', () => {
  const desk = openDesk()
  const indicators = desk.viewport.stage.scene.getObjectByName('section-plane-indicators')!
  desk.state.setTool('measure')
  desk.command('sectionPlaneSettings')
  desk.click(at(7, 0, 3))
  desk.click(desk.screen(TOP_CORNER, 14))
  expect(desk.state).toMatchObject({
    tool: 'move',
    sectionPlaneSettings: true,
    moveActive: false,
    selectedIds: [],
  })
  expect(indicators.children).not.toEqual([])
  desk.command('sectionPlaneSettings')
  expect(desk.state).toMatchObject({ tool: 'measure', sectionPlaneSettings: false })
  expect(indicators.children).toEqual([])
})

it('lifts a plane by what the pointer travels', () => {
  const { desk, lifted } = topPlaneInHand()
  desk.hover(lifted(100))
  expect(desk.state).toMatchObject({
    inferenceLabel: 'Z = 5600 мм',
    measurement: { label: 'Высота сечения', valueMm: 2500 },
  })
  expect(desk.overlays.planeReadout?.elevationMm).toBe(5600)
  desk.click(lifted(40))
  expect(desk.state.project.sectionPlanes?.top.elevationM).toBe(4.1)
  expect(desk.state).toMatchObject({
    inferenceLabel: 'Секущая плоскость перемещена',
    sectionPlaneSettings: true,
    moveActive: false,
  })
})

it.each([
  ['up', 10, 500, 3.6],
  ['down', -2, 150, 2.95],
  ['down, but not through the other plane', -2, 5000, 2.901],
])('takes a typed distance %s', (_, px, valueMm, elevationM) => {
  const { desk, lifted } = topPlaneInHand()
  desk.hover(lifted(px))
  desk.enter(valueMm)
  expect(desk.state.project.sectionPlanes?.top.elevationM).toBe(elevationM)
})

it('leaves the plane alone when the drag ends where it began, or is cancelled', () => {
  const { desk, lifted } = topPlaneInHand()
  desk.click(lifted(0))
  expect(desk.state.inferenceLabel).toBe('Нет смещения для перемещения')
  desk.click(lifted(0))
  desk.hover(lifted(100))
  desk.command('cancelMove')
  expect(desk.state).toMatchObject({
    inferenceLabel: 'Перемещение отменено',
    sectionPlaneSettings: true,
    history: [],
  })
})

it('drops from the selection what a plane cuts away, but not while the planes are being set', () => {
  const desk = openDesk(cutAt(createDefaultProject(), { bottomM: 2 }))
  desk.state.setSelection(['n3', 's2', 'n4'])
  desk.command('sectionPlaneSettings')
  desk.state.updateNodePosition('n3', at(7, 0, 1))
  desk.router.tick()
  expect(desk.state.selectedIds).toEqual(['n3', 's2', 'n4'])
  desk.command('sectionPlaneSettings')
  expect(desk.state.selectedIds).toEqual(['s2', 'n4'])
})
