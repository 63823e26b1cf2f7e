import { expect, test } from 'vitest'
import { dryFrame } from '../../testing/constructions.ts'
import { distanceX, humidityY, layerBands, markerPlaces, pressureY, temperatureScale } from './scales.ts'

test('the curves share one plot', () => {
  expect([0, 100, 120, 150].map(humidityY)).toEqual([260, expect.closeTo(103.33, 2), 72, 72])
  expect([0, 1000, 2000].map(pressure => pressureY(pressure, 2000))).toEqual([260, 166, 72])
  expect([0, 100, 200].map(distance => distanceX(distance, 200))).toEqual([115, 400, 685])
})

test.each([
  [20, -25, { 25: 65, '-30': 261 }],
  [-10, 30, { 35: 65, '-15': 261 }],
  [20, 20, { 25: 65, 20: 163, 15: 261 }],
  [Number.NaN, -20, { 5: 65, '-25': 261 }],
])('the air of %s and %s °C sets the temperature scale', (inside, outside, expected) => {
  const y = temperatureScale(inside, outside)
  for (const [temperature, height] of Object.entries(expected)) expect(y(Number(temperature))).toBe(height)
})

test('layers are as wide as their share, keep their number and colour, and films have no width', () => {
  const [board, film, frame, cladding] = dryFrame.layers
  const layers = [
    { ...board!, thicknessMm: 50 },
    { ...cladding!, enabled: false },
    film!,
    { ...frame!, thicknessMm: 150 },
    { ...cladding!, thicknessMm: Number.NaN },
  ]
  expect(layerBands(layers).map(({ number, x, width, color }) => [number, x, width, color])).toEqual([
    [1, 115, 142.5, '#a6a29a'],
    [3, 257.5, 0, '#e4b75f'],
    [4, 257.5, 427.5, '#8e9a9c'],
    [5, 685, 0, '#849bac'],
  ])
  expect(layerBands([film!])).toMatchObject([{ x: 115, width: 0 }])
})

test('the markers of thin neighbours step apart and do not take each other’s clicks', () => {
  const [board, film, frame] = dryFrame.layers
  const bands = layerBands([{ ...board!, thicknessMm: 10 }, film!, { ...frame!, thicknessMm: 180 }])
  expect(markerPlaces(bands)).toEqual([
    { center: 127.5, reach: { x: 109.5, width: 28 } },
    { center: 147.5, reach: { x: 137.5, width: 28 } },
    { center: 415, reach: { x: 397, width: 36 } },
  ])
})

test('the markers of many films at one face stay apart and in the drawing', () => {
  const [board, film] = dryFrame.layers
  const centers = markerPlaces(layerBands([...Array(20).fill(film), board])).map(({ center }) => center)
  expect(centers[0]).toBe(12)
  for (const [index, center] of centers.slice(1).entries())
    expect(center - centers[index]!).toBeGreaterThanOrEqual(20)
})
