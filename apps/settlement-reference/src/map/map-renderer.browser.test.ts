import { formatPreparedMap } from '@marlox/reference-assets/prepared-map'
import { openServedPage, type ServedPage } from '@marlox/testing'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type * as Renderer from './map-renderer.ts'

declare const MapRenderer: typeof Renderer.MapRenderer
declare const renderer: Renderer.MapRenderer
declare const canvas: HTMLCanvasElement
/** Colour at a point of the canvas just drawn, in CSS pixels. */
declare const colorAt: (x: number, y: number) => number[]

const nothing = new Float32Array()
// A left half of category 1 and a right half of category 7, both from y = 0 to 10.
const fill = new Float32Array(
  [0, 0, 1, 5, 0, 1, 5, 10, 1, 0, 0, 1, 5, 10, 1, 0, 10, 1].concat([
    5, 0, 7, 10, 0, 7, 10, 10, 7, 5, 0, 7, 10, 10, 7, 5, 10, 7,
  ]),
)
const map = formatPreparedMap({ fill, zones: nothing, regions: nothing, sharedRegions: true })
const border = new Float32Array([0, 5, 10, 5])
const regions = formatPreparedMap({ fill: nothing, zones: nothing, regions: border, sharedRegions: false })

const legend = [
  { value: 1, label: 'One', color: '#FF0000' },
  { value: 7, label: 'Seven', color: '#0000ff' },
  { value: 8, label: 'Unused', color: '#00ff00' },
]
const view = { s: 10, x: 0, y: 0 }

let served: ServedPage
let asked: string[]
let status: number

beforeAll(async () => {
  served = await openServedPage('apps/settlement-reference', { path: 'reference/settlements/' })
  await served.page.route('**/maps/*.kvz', route => {
    const file = route.request().url().split('/').at(-1)!
    asked.push(file)
    return route.fulfill({ status, body: Buffer.from(file === 'map-regions.kvz' ? regions : map) })
  })
})
afterAll(() => served?.close())
beforeEach(async () => {
  asked = []
  status = 200
  await served.page.evaluate(
    `import('/reference/settlements/src/map/map-renderer.ts').then(({ MapRenderer }) => {
      const canvas = document.createElement('canvas')
      const colorAt = (x, y) => {
        const gl = canvas.getContext('webgl2')
        const pixel = new Uint8Array(4)
        gl.readPixels(x, canvas.height - 1 - y, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel)
        return [...pixel]
      }
      Object.assign(globalThis, { MapRenderer, canvas, colorAt, renderer: new MapRenderer(canvas) })
    })`,
  )
})

test('zones have the colours of the legend and regions a dark border', async () => {
  const colors = await served.page.evaluate(
    async ([legend, view]) => {
      await Promise.all([renderer.load('a', '/maps/a.kvz'), renderer.load('a', '/maps/a.kvz')])
      await renderer.load('b', '/maps/b.kvz')
      renderer.draw('a', view, 120, 100, 1, legend)
      return [colorAt(20, 20), colorAt(80, 80), colorAt(110, 20), colorAt(20, 50)]
    },
    [legend, view] as const,
  )
  expect(colors.slice(0, 3)).toEqual([
    [255, 0, 0, 255],
    [0, 0, 255, 255],
    [0, 0, 0, 0],
  ])
  expect(colors[3]![0]).toBeLessThan(200)
  expect(asked.toSorted()).toEqual(['a.kvz', 'b.kvz', 'map-regions.kvz'])
})

test.each([
  ['an empty legend', [], 'Некорректная легенда карты.'],
  ['33 entries', Array(33).fill(legend[0]), 'Некорректная легенда карты.'],
  ['a category without an entry', [legend[0]], 'Легенда не соответствует категориям карты.'],
  ['a short colour', [legend[0], { ...legend[1], color: '#abc' }], 'Некорректный цвет или код зоны.'],
])('a map is not drawn with %s', async (_, wrong, message) => {
  const failure = await served.page.evaluate(
    async ([wrong, view]) => {
      await renderer.load('a', '/maps/a.kvz')
      try {
        renderer.draw('a', view, 501, 100, 1.5, wrong as never)
      } catch (error) {
        return [(error as Error).message, canvas.width]
      }
    },
    [wrong, view] as const,
  )
  expect(failure).toEqual([message, 752])
})

test('a map that failed to load is asked for again', async () => {
  status = 404
  const load = () =>
    served.page.evaluate(() =>
      renderer.load('a', '/maps/a.kvz').then(
        () => 'loaded',
        error => error.message,
      ),
    )
  expect(await load()).toBe('Карта не загрузилась. Выберите её ещё раз.')
  status = 200
  expect(await load()).toBe('loaded')
})

test('a lost graphics card is no end: the maps are there when it is back', async () => {
  const color = await served.page.evaluate(
    async ([legend, view]) => {
      await renderer.load('a', '/maps/a.kvz')
      const context = canvas.getContext('webgl2')!.getExtension('WEBGL_lose_context')!
      const lost = new Promise(resolve => canvas.addEventListener('webglcontextlost', resolve))
      context.loseContext()
      await lost
      renderer.draw('a', view, 120, 100, 1, legend)
      await renderer.load('b', '/maps/b.kvz')
      const restored = new Promise<void>(resolve => {
        renderer.onRestore = resolve
      })
      context.restoreContext()
      await restored
      renderer.draw('b', view, 120, 100, 1, legend)
      return colorAt(20, 20)
    },
    [legend, view] as const,
  )
  expect(color).toEqual([255, 0, 0, 255])
})
