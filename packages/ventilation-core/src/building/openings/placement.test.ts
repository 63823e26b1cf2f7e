/*
 * Checks where an opening may stand on a wall, how far it is from its neighbours, and how windows
 * are refitted once their wall has changed. The windows default to 1 m by 1.5 m with the sill at
 * 0.9 m, and the expected numbers follow from that. Placement only accepts or refuses, while
 * refitting moves windows and refuses when there is no room.
 */
import { describe, expect, it } from 'vitest'
import { buildingOf, LEVELS, rounded, windowOn } from '../../testing/buildings.ts'
import type { WallOpening } from '../types.ts'
import { validateOpeningPlacement } from './placement.ts'
import { validateBuildingOpenings } from './refit.ts'

describe('an opening on a wall of 4 by 3 m with a window from 1 to 2 m', () => {
  const building = buildingOf({ a: [0, 0, 4, 0] }, [windowOn('a', 'standing', 1)])
  const tooHigh = 'Окно выходит за высоту стены'
  const onJoint = 'Окно не может пересекать стык или край стены'

  // A width of 900 mm from 3.1 ends exactly at 4 m and passes, but about a micrometre more is
  // refused. A sill of 2.4 touches both the standing window's top and, with 600 mm, the wall's
  // top. A sill of 1.6 puts the top at 3.1 m, yet a doorway passes because its sill is reset to 0.
  it.each<[Partial<WallOpening>, string?]>([
    [{ startOffsetM: 3.1, widthMm: 900 }],
    [{ startOffsetM: 3.1000011, widthMm: 900 }, onJoint],
    [{ startOffsetM: -0.001 }, onJoint],
    [{ widthMm: 0 }, onJoint],
    [{ startOffsetM: 2 }],
    [{ startOffsetM: 1.999 }, 'Окно пересекает существующий проём'],
    [{ startOffsetM: 1, sillHeightM: 2.4, heightMm: 600 }],
    [{ sillHeightM: 1.6 }, tooHigh],
    [{ sillHeightM: Number.NaN }, tooHigh],
    [{ sillHeightM: 1.6, kind: 'opening' }],
    [{ wallId: 'gone', kind: 'opening' }, 'Стена для проёма не найдена'],
  ])('%j: %s', (fields, message) => {
    const placement = validateOpeningPlacement(building, LEVELS, windowOn('a', 'new', 3, fields))
    expect(placement.valid ? undefined : placement.message).toBe(message)
  })
})

it('measures across the joints of a chain, to its end or to the next opening', () => {
  const building = buildingOf({ a: [0, 0, 3, 0], b: [3, 0, 6, 0], c: [9, 0, 6, 0] }, [
    windowOn('c', 'far', 0.5),
  ])
  const measure = (endpoint: 'start' | 'end', excluded?: string[]) =>
    validateOpeningPlacement(building, LEVELS, windowOn('b', 'new', 1), endpoint, excluded)
  // The new window spans 4 to 5 m along the chain, so its start is 4 m from the chain's start. The
  // boundary is given from the start of its own wall, at 3 m, and is therefore −3.
  expect(measure('start')).toMatchObject({ horizontalDistanceM: 4, horizontalBoundaryM: -3 })
  // The last wall runs back from 9 m, so the window on it spans 7.5 to 8.5. That leaves 7.5 − 5 =
  // 2.5, or 4 to the chain's end at 9 once it is excluded.
  expect(measure('end')).toMatchObject({ horizontalDistanceM: 2.5, horizontalBoundaryM: 4.5 })
  expect(measure('end', ['far'])).toMatchObject({ horizontalDistanceM: 4 })
})

describe('after a wall has changed', () => {
  const refit = (lengthM: number, heightM: number, offsets: number[]) => {
    // Offsets may lie beyond the wall on purpose: they are the places from before it shrank.
    const windows = offsets.map((offsetM, index) => windowOn('a', `w${index}`, offsetM))
    return validateBuildingOpenings(buildingOf({ a: [0, 0, lengthM, 0, { heightM }] }, windows), LEVELS)
  }

  // On 3 m, a window from 2.8 would be pushed back to 2 but meets the one at 1.5, so it passes to
  // 0.5. On 2.1 m neither side of a window at 0.5 has 1 m free, so that one gives way. On 1.5 m
  // the second goes on top, at 0.9 + 1.5 = 2.4.
  it.each([
    ['stay where they fit', 4, 3, [0.3, 2.5], ['0.3 0.9', '2.5 0.9']],
    ['move in from the new end', 3, 3, [1, 2.5], ['1 0.9', '2 0.9']],
    ['pass a neighbour that stands in the way', 3, 3, [2.8, 1.5], ['0.5 0.9', '1.5 0.9']],
    ['make way only where there is no other room', 2.1, 3, [0.5, 2], ['0.1 0.9', '1.1 0.9']],
    ['sink under the new top', 4, 2, [1], ['1 0.5']],
    ['go above a neighbour when that is nearest', 1.5, 4, [0.2, 2], ['0.2 0.9', '0.5 2.4']],
  ])('windows %s', (_, lengthM, heightM, offsets, places) => {
    const { openings } = rounded(refit(lengthM, heightM, offsets).building)
    expect(openings?.map(opening => `${opening.startOffsetM} ${opening.sillHeightM}`)).toEqual(places)
  })

  it.each([
    [0.9, 3, [0], 'Стена меньше размещённого окна'],
    [4, 1.4, [0], 'Стена меньше размещённого окна'],
    [1.9, 3, [0, 2], 'Окна не помещаются после изменения стены'],
  ])('a wall of %f by %f m is refused rather than a window lost', (lengthM, heightM, offsets, message) => {
    expect(refit(lengthM, heightM, offsets)).toMatchObject({ ok: false, message })
  })

  it('a window without a wall is refused', () => {
    expect(validateBuildingOpenings(buildingOf({}, [windowOn('gone', 'w', 0)]), LEVELS)).toMatchObject({
      message: 'Проём потерял связанную стену',
    })
  })
})
