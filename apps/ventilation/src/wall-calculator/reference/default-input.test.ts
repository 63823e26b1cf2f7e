import { withClimateConditions } from '@marlox/climate-selector'
import { expect, test } from 'vitest'
import { placeConditions } from '../conditions/manual-climate.ts'
import { STARTING_PLACE, WALL_CLIMATES } from './climates.ts'
import { besideWall, defaultWallInput } from './default-input.ts'

test('a new wall meets the winter also of the town in which the last one faced a stair before', () => {
  const omsk = WALL_CLIMATES.find(({ locality }) => locality === 'Омск')!
  const stairWall = { ...defaultWallInput(), outsideTemperatureC: 8 }
  const newWall = besideWall(withClimateConditions(stairWall, placeConditions(omsk)))
  expect(newWall).toMatchObject(placeConditions(omsk))
  const town = placeConditions(STARTING_PLACE)
  expect(withClimateConditions(newWall, town)).toMatchObject(town)
})
