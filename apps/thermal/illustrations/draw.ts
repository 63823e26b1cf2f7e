/** Draws the pictures of the execution wizard into `public/images`: `npx node apps/thermal/illustrations/draw.ts`. */
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { launchBrowser } from '@marlox/testing'
import { EXECUTION_DRAWINGS } from './execution.ts'
import { patterns } from './solids.ts'

/**
 * The font goes into the page as base64, so the markup given to setContent needs no file or server
 * beside it.
 */
const font = (subset: string) =>
  readFileSync(
    fileURLToPath(
      import.meta.resolve(`@fontsource-variable/golos-text/files/golos-text-${subset}-wght-normal.woff2`),
    ),
  ).toString('base64')

const MARGIN = 16
const browser = await launchBrowser()
/**
 * The scale factor doubles the pixels: a clip of 432 by 332 becomes a picture of 864 by 664.
 */
const page = await browser.newPage({ viewport: { width: 900, height: 700 }, deviceScaleFactor: 2 })
for (const [name, draw] of Object.entries(EXECUTION_DRAWINGS)) {
  await page.setContent(`
    <style>
      @font-face { font-family: Label; src: url(data:font/woff2;base64,${font('cyrillic')}); }
      body { margin: 0; background: none }
      text { font: 17px Label; fill: #236f9c }
    </style>
    <svg xmlns="http://www.w3.org/2000/svg"><defs>${patterns}</defs><g fill="none">${draw()}</g></svg>`)
  // The fonts must be ready before measuring, since the labels are part of the box. That box
  // leaves out stroke widths, which the margin has to hold. A drawing of 400 by 300 gets 16 on
  // each side, so 432 by 332, and equal viewBox and size keep one unit to one pixel.
  const size = await page.evaluate(async space => {
    await document.fonts.ready
    const svg = document.querySelector('svg')!
    const drawn = svg.querySelector('g')!.getBBox()
    const [width, height] = [drawn.width + 2 * space, drawn.height + 2 * space]
    svg.setAttribute('viewBox', `${drawn.x - space} ${drawn.y - space} ${width} ${height}`)
    svg.setAttribute('width', String(width))
    svg.setAttribute('height', String(height))
    return { width, height }
  }, MARGIN)
  // Together with the page's empty background, omitBackground leaves the picture transparent
  // around the drawing.
  await page.screenshot({
    path: fileURLToPath(new URL(`../public/images/execution/${name}.png`, import.meta.url)),
    clip: { x: 0, y: 0, ...size },
    omitBackground: true,
  })
}
await browser.close()
