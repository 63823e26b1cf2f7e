import { fittedSize } from './text-width.ts'

const PAGE_WIDTH = 210
const PAGE_HEIGHT = 297

/** A machine without Arial draws the image in another face: that one is scaled to the width of Arial's digits. */
const STYLES = `
text { font-family: Arial, sans-serif; font-size-adjust: ch-width 0.556; fill: #263a43; }
.mono { font-family: monospace; font-size-adjust: none; }
.muted { fill: #6d7c84; }
.blue { fill: #246f98; }
.amber { fill: #a76318; }
.green { fill: #2f7c4d; }
.red { fill: #a83f38; }
.h { font-weight: 700; fill: #1d3944; }
.bold { font-weight: 700; }
.rule { stroke: #c8d2d7; stroke-width: 0.25; }
.box { fill: #f7f9fa; stroke: #cbd5da; stroke-width: 0.25; }
.white { fill: #fff; }
`

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }

/** Control characters and halves of characters: one of them, in a pasted name, would spoil the whole document. */
const FORBIDDEN = /[^\t\n\r\u0020-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu

function escapeSvgText(value: string | undefined): string {
  return (value ?? '').replace(FORBIDDEN, '').replace(/[&<>"]/g, sign => ENTITIES[sign]!)
}

type Attributes = Record<string, string | number | undefined>

/** An SVG element; lengths keep a thousandth of a millimetre. */
export function element(name: string, attributes: Attributes, content = ''): string {
  const written = Object.entries(attributes)
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => ` ${key}="${typeof value === 'number' ? round(value) : value}"`)
  return `<${name}${written.join('')}>${content}</${name}>`
}

export function round(length: number): number {
  return Math.round(length * 1000) / 1000
}

interface TextOptions {
  /** Style classes, divided by blanks. */
  style?: string
  /** The text ends at its x. */
  toRight?: boolean
  /** A text that would be wider is set smaller. */
  room?: number
  clipPath?: string
}

/** One line of text; `y` is its baseline. */
export function text(x: number, y: number, size: number, content: string, options: TextOptions = {}): string {
  const { style, toRight, room, clipPath } = options
  return element(
    'text',
    {
      x,
      y,
      'font-size': room ? fittedSize(content, size, room, style) : size,
      'text-anchor': toRight ? 'end' : undefined,
      class: style,
      'clip-path': clipPath,
    },
    escapeSvgText(content),
  )
}

export function rule(x1: number, y1: number, x2: number, y2: number): string {
  return element('line', { x1, y1, x2, y2, class: 'rule' })
}

/** The ground of a table and the band of its header row. */
export function tableGround(
  x: number,
  y: number,
  width: number,
  height: number,
  headerHeight: number,
): string[] {
  const outline = { stroke: '#cbd5da', 'stroke-width': 0.25 }
  return [
    element('rect', { x, y, width, height, class: 'white', ...outline }),
    element('rect', { x, y, width, height: headerHeight, fill: '#edf2f4', ...outline }),
  ]
}

export function panel(y: number, height: number): string {
  return element('rect', { x: 24, y, width: 177, height, rx: 1, class: 'box' })
}

/** An A4 sheet with its drawing frame, as a document of its own. One unit is one millimetre. */
export function sheetFrame(content: string[]): string {
  return element(
    'svg',
    {
      xmlns: 'http://www.w3.org/2000/svg',
      viewBox: `0 0 ${PAGE_WIDTH} ${PAGE_HEIGHT}`,
      width: `${PAGE_WIDTH}mm`,
      height: `${PAGE_HEIGHT}mm`,
    },
    [
      element('style', {}, STYLES),
      element('rect', { width: PAGE_WIDTH, height: PAGE_HEIGHT, fill: '#fff' }),
      element('rect', {
        x: 20,
        y: 5,
        width: 185,
        height: 287,
        fill: 'none',
        stroke: '#263a43',
        'stroke-width': 0.45,
      }),
      ...content,
    ].join('\n'),
  )
}
