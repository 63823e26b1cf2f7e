import { describe, expect, it } from 'vitest'
import { at, type Desk } from '../../testing/desk.ts'
import { onFacade, openFacade, places, reading } from '../../testing/facade.ts'
import { grabOpening } from './move-openings.ts'

/** In the plane of the south wall's panes, so high above its base. */
const onPane = (x: number, heightM = 1.5) => at(x, 0, 3 + heightM)

/** The opening "w", from 1 to 2 m on the south wall, grabbed by its middle. */
function grabbed(others: Parameters<typeof openFacade>[0] = {}, selectedIds: string[] = []): Desk {
  const desk = openFacade({ w: ['south', 1], ...others })
  desk.state.setTool('move')
  desk.state.setSelection(selectedIds)
  desk.click(onPane(1.5))
  return desk
}

describe('dragging', () => {
  it('keeps the grabbed point under the pointer, and changes the project only at the second press', () => {
    const desk = grabbed()
    expect(desk.state).toMatchObject({ selectedIds: ['w'], inferenceLabel: 'Перемещение окна по стене' })
    desk.hover(onPane(3.5, 1.8))
    expect(reading(desk)).toEqual([3100, 4300])
    expect(desk.viewport.geometry().openingById.get('w')?.startOffsetM).toBe(3)
    expect(places(desk)).toEqual(['south 1 1'])
    desk.click(onPane(4, 1.5))
    expect(places(desk)).toEqual(['south 3.5 1'])
    expect(desk.state).toMatchObject({ moveActive: false, inferenceLabel: 'Перемещение окна завершено' })
  })

  it('calls a doorway by its name', () => {
    const desk = grabbed({ w: ['south', 1, { kind: 'opening', heightMm: 2100 }] })
    desk.click(onPane(4, 1.5))
    expect(desk.state.inferenceLabel).toBe('Перемещение проёма завершено')
  })

  it('works in an elevation, where the level’s plane is seen edge-on', () => {
    const desk = openFacade({ w: ['south', 1] })
    desk.state.setTool('move')
    desk.command('camera', 'front')
    desk.click(onPane(1.5))
    desk.click(onPane(3.5, 1.8))
    expect(places(desk)).toEqual(['south 3 1.3'])
  })

  it.each([
    ['a plan', 'top', undefined, 'west 0.5 1'],
    ['a plan, with the upright axis', 'top', 'ArrowUp', 'west 1 1.5'],
    ['an elevation', 'front', undefined, 'west 1 1.5'],
  ] as const)('on a wall seen edge-on in %s, changes either place or height', (_, view, key, place) => {
    const desk = openFacade({ w: ['west', 1] })
    desk.state.setTool('move')
    desk.command('camera', view)
    desk.zoom(1)
    const point = at(0, 2.5, 4.5)
    desk.router.act(() =>
      grabOpening(desk.viewport, { objectId: 'w', objectType: 'window', point }, desk.screen(point)),
    )
    if (key) desk.key(key)
    // Half a metre up the screen.
    desk.click(desk.screen(point, 0, -20))
    expect(places(desk)).toEqual([place])
  })

  it.each([
    ['ArrowRight', 'south 3 1', 'Перемещение вдоль стены'],
    ['ArrowUp', 'south 1 1.3', 'Перемещение по оси Z'],
    ['ArrowLeft', 'south 3 1.3', 'Перемещение окна'],
  ])('after %s ends at %s', (code, place, label) => {
    const desk = grabbed()
    desk.hover(onPane(3.5, 1.8))
    desk.key(code)
    expect(desk.state.inferenceLabel).toBe(label)
    desk.click(onPane(3.5, 1.8))
    expect(places(desk)).toEqual([place])
  })

  it.each([
    [{}, 'south 3 1'],
    [{ alt: true }, 'south 2.9 1'],
  ])('draws the anchored edge onto a neighbour’s (%j)', (held, place) => {
    const desk = grabbed({ next: ['south', 3.9996] })
    desk.key('Tab')
    desk.click(onPane(3.4), held)
    expect(places(desk).at(-1)).toBe(place)
  })

  it('is refused on a joint, and goes on measuring the same edge and face on a wall drawn the other way', () => {
    const desk = grabbed()
    desk.hover(onPane(6))
    expect(desk.state.inferenceLabel).toBe('Окно не может пересекать стык стены')
    expect(desk.overlays.placement?.valid).toBe(false)
    desk.hover(onPane(8))
    expect(reading(desk)).toEqual([7600, 4000])
    desk.enter(7100)
    expect(places(desk)).toEqual(['annex 2 1'])
  })

  it('ends with the reason where the window does not fit, and with nothing changed on Escape', () => {
    const desk = grabbed()
    const { project } = desk.state
    desk.click(onPane(3, 2.8))
    expect(desk.state).toMatchObject({ moveActive: false, inferenceLabel: 'Окно выходит за высоту стены' })
    desk.click(onPane(1.5))
    desk.hover(onPane(3))
    desk.command('cancelMove')
    expect(desk.viewport.project()).toBe(project)
  })

  it('takes a typed distance from the neighbour that it has been dragged past', () => {
    const desk = grabbed({ next: ['south', 2.5] })
    desk.hover(onPane(5))
    desk.key('ShiftLeft')
    expect(reading(desk)).toEqual([1000, 1000])
    desk.enter(250, { secondaryValueMm: 600 })
    expect(places(desk).at(-1)).toBe('south 3.75 0.6')
  })

  it.each([
    ['one line of walls', ['w', 'far', 'door'], ['west 1 1', 'south 4 0', 'south 1.5 1', 'annex 1.5 1']],
    ['two lines', ['w', 'far', 'side'], ['annex 2 1', 'west 1 1', 'south 4 0', 'south 1.5 1']],
  ])('moves the selected windows of %s', (_, selectedIds, moved) => {
    const others = { far: ['annex', 2], side: ['west', 1], door: ['south', 4, { kind: 'opening' }] } as const
    const desk = grabbed(others, selectedIds)
    desk.click(onPane(2))
    expect(places(desk)).toEqual(moved)
  })
})

describe('copying', () => {
  function copying(): Desk {
    const desk = grabbed()
    desk.hover(onPane(3))
    desk.command('startMoveCopy')
    return desk
  }

  it('leaves the window, places a copy at each press on any wall, and keeps them at Escape', () => {
    const desk = copying()
    expect(desk.state.measurement).toMatchObject({ label: 'Копия окна X; Y', valueMm: 500, state: 'ready' })
    desk.router.press(desk.viewport.pointer!, 'left')
    expect(desk.state.inferenceLabel).toBe('Копия размещена. Укажите следующее положение или нажмите Escape')
    desk.click(onPane(3))
    desk.hover(at(3, -3, 3))
    expect(desk.overlays).toMatchObject({ freeOpening: { kind: 'window' }, cursor: { copying: true } })
    desk.click(at(-0.1, 3, 3.5))
    desk.command('cancelMove')
    expect(places(desk)).toEqual(['south 1 1', 'south 2.5 1', 'west 1 0.5'])
    expect(new Set(desk.state.project.building!.openings!.map(({ name }) => name)).size).toBe(1)
  })

  it.each([
    ['beside and level with the source', [], onFacade(2.1, 1.05), {}, 'south 2 1'],
    ['freely with Alt', [], onFacade(2.1, 1.05), { alt: true }, 'south 2.1 1.05'],
    ['by its other edge', ['Tab'], onFacade(5.9, 0.5), {}, 'south 5 0.5'],
    ['at the source’s height', ['ArrowLeft'], onFacade(8, 0.2), {}, 'annex 2 1'],
    ['straight below the source', ['ArrowDown'], onPane(4, 0.05), {}, 'south 1 0'],
  ])('goes %s', (_, keys, point, held, place) => {
    const desk = copying()
    for (const code of keys) desk.key(code)
    desk.click(point, held)
    expect(places(desk)).toEqual(['south 1 1', place])
  })

  it('places a typed copy at once, and none where it does not fit', () => {
    const desk = copying()
    desk.enter(1200, { secondaryValueMm: 900 })
    expect(desk.state).toMatchObject({ inferenceLabel: 'Окно выходит за высоту стены', moveActive: true })
    desk.key('ShiftLeft')
    desk.enter(1200, { secondaryValueMm: 900 })
    expect(places(desk)).toEqual(['south 1 1', 'south 3.2 0.9'])
  })
})
