/*
 * Checks both drawing regimes: at zoom 1 a density of 2 doubles 1000 to 2000 pixels, at zoom 3 the
 * area limit leaves 2378 for 3000.
 */
import { expect, test } from 'vitest'
import { pdfPageSize } from './pdf-page-size.ts'

test.each([
  [1, 1000, 1415.1, 2000, 2831],
  [3, 3000, 4245.4, 2378, 3365],
])('at zoom %d a page of A4 is drawn with a bounded number of pixels', (zoom, ...expected) => {
  const size = pdfPageSize({ width: 595, height: 842 }, 1000, zoom, 2)
  const pixels = (side: number) => Math.ceil(Number((side * size.drawingScale).toFixed(6)))
  expect([size.width, Number(size.height.toFixed(1)), pixels(595), pixels(842)]).toEqual(expected)
})
