/*
 * Checks how a stored building is repaired on loading. The cases start from one sound building
 * with a single wall and spoil selected fields, then compare what is left. They cover rejected
 * input, lost references, thickness, optional fields, and the fitting and naming of openings. The
 * last table checks the wall height that follows from the loaded fields.
 */
import { describe, expect, it } from 'vitest'
import { buildingOf, LEVELS, UPPER, windowOn } from '../testing/buildings.ts'
import { wallHeightM } from './model.ts'
import { normalizeBuilding } from './normalize-building.ts'

const stored = buildingOf({ a: [0, 0, 4, 0] })
/**
 * Lays the given fields over the sound wall and returns the loaded wall, or undefined when it was
 * dropped.
 */
const loadWall = (fields: object) =>
  normalizeBuilding({ ...stored, walls: [{ ...stored.walls[0], ...fields }] }, LEVELS)?.walls[0]
const loadOpenings = (...openings: unknown[]) => normalizeBuilding({ ...stored, openings }, LEVELS)?.openings

describe('a stored building', () => {
  it.each([undefined, null, 'walls', { vertices: [] }, { vertices: {}, walls: [] }])('is none as %j', raw => {
    expect(normalizeBuilding(raw, LEVELS)).toBeUndefined()
  })

  // The strict comparison also fails on an added key with an undefined value. A mass of 0 is kept,
  // as it need only be non-negative.
  it('comes back unchanged when it is sound', () => {
    const fields = {
      topLevelId: UPPER,
      alignment: 'left',
      thermalResistance: 3.2,
      massPerAreaKgM2: 0,
    } as const
    const door = windowOn('a', 'd', 2, { kind: 'opening', sillHeightM: 0, name: 'Вход', fillVisible: false })
    const building = { ...buildingOf({ a: [0, 0, 4, 0, fields] }, [door]), wallPresentation: 'sketch' }
    expect(normalizeBuilding(building, LEVELS)).toStrictEqual(building)
  })

  // The start vertex moves to z 3, the elevation of its level. The end vertex has a text for x and
  // is dropped, which takes the wall and then the window with it. The unknown presentation leaves
  // no key behind.
  it('puts vertices on their level, and loses a wall with its vertex and a window with its wall', () => {
    const [start, end] = stored.vertices
    const vertices = [null, { ...start, levelId: UPPER }, { ...end, position: { x: 'four', y: 0, z: 0 } }]
    const raw = { ...stored, vertices, openings: [windowOn('a', 'w', 1)], wallPresentation: 'other' }
    expect(normalizeBuilding(raw, LEVELS)).toStrictEqual({
      vertices: [{ id: start!.id, levelId: UPPER, position: { x: 0, y: 0, z: 3 } }],
      walls: [],
    })
  })

  it.each([
    { kind: 'interior' },
    { id: 7 },
    { baseLevelId: 'gone' },
    { endVertexId: stored.vertices[0]!.id },
  ])('drops a wall with %j', fields => expect(loadWall(fields)).toBeUndefined())

  // Missing, zero and unreadable values fall back to 200, while a negative or tiny one is a number
  // and is raised to 1.
  it.each([
    [undefined, 200],
    [0, 200],
    ['thick', 200],
    ['300', 300],
    [-5, 1],
    [0.4, 1],
    [249.6, 250],
  ])('reads the thickness %j as %i mm', (thicknessMm, loaded) => {
    expect(loadWall({ thicknessMm })?.thicknessMm).toBe(loaded)
  })

  // A resistance of 0 is refused because it must be positive. Unknown fields such as `source`
  // vanish because the wall is rebuilt field by field.
  it('keeps no field that is out of range or unknown', () => {
    const fields = {
      topLevelId: 'gone',
      heightM: 0,
      alignment: 'up',
      thermalResistance: 0,
      massPerAreaKgM2: -1,
    }
    expect(loadWall({ ...fields, envelopeCalculation: 'yes', source: 'calculation' })).toStrictEqual(
      stored.walls[0],
    )
  })

  // The first window is moved from -1 to 0 and its width rounded from 999.6 to 1000, so it covers
  // 0 to 1 m and the one at 0.5 gives way. The one at 3.5 would end beyond the 4 m wall.
  it('repairs sills and sizes, and of two overlapping windows keeps the earlier', () => {
    expect(
      loadOpenings(
        { ...windowOn('a', 'low', -1, { sillHeightM: -0.2, widthMm: 999.6 }), name: 7, fillVisible: false },
        windowOn('a', 'overlapping', 0.5),
        windowOn('a', 'door', 2, { kind: 'opening', sillHeightM: 1.5, heightMm: 2100, name: ' Вход ' }),
        windowOn('a', 'outside', 3.5),
      ),
    ).toStrictEqual([
      windowOn('a', 'low', 0, { sillHeightM: 0, name: 'Окно 1' }),
      windowOn('a', 'door', 2, { kind: 'opening', sillHeightM: 0, heightMm: 2100, name: 'Вход' }),
    ])
  })

  // The two windows stand at 0 and 2 m, so both are admitted and the names alone decide the
  // outcome. In the last case adding 1 as a float would give the same number again.
  it.each([
    ['unnamed windows', {}, {}, ['Окно 1', 'Окно 2']],
    ['a name that an unnamed window took', {}, { name: 'Окно 1', widthMm: 900 }, ['Окно 1', 'Окно 2']],
    ['one type', { name: 'ОК' }, { name: 'ОК' }, ['ОК', 'ОК']],
    [
      'another resistance',
      { name: 'Окно 1', thermalResistance: 0.5 },
      { name: 'Окно 1' },
      ['Окно 1', 'Окно 2'],
    ],
    [
      'a number beyond floats',
      { name: 'Окно 9007199254740992' },
      {},
      ['Окно 9007199254740992', 'Окно 9007199254740993'],
    ],
  ])('names %s', (_, first, second, names) => {
    const openings = loadOpenings(windowOn('a', 'first', 0, first), windowOn('a', 'second', 2, second))
    expect(openings?.map(opening => opening.name)).toEqual(names)
  })
})

// An own height beats the top level, a top below the base gives the minimum, and with neither the
// default of 3 m holds.
it.each([
  [{ heightM: 2.5, topLevelId: UPPER }, 2.5],
  [{ baseLevelId: UPPER, topLevelId: LEVELS[0]!.id }, 0.001],
  [{}, 3],
])('gives a wall with %j the height %f m', (fields, heightM) => {
  expect(wallHeightM(loadWall(fields)!, LEVELS)).toBe(heightM)
})
