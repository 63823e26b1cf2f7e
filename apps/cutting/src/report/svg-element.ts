const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&apos;',
}

/** Fine enough for a tile that is repeated a thousand times. */
const STEPS_PER_POINT = 10_000

export type SvgAttributes = Record<string, string | number>

/** The values of the attributes and the content are the drawing's own markup; what a user typed goes to `svgText`. */
export function svgElement(name: string, attributes: SvgAttributes, content?: string): string {
  let tag = `<${name}`
  for (const [key, value] of Object.entries(attributes)) {
    tag += ` ${key}="${typeof value === 'number' ? Math.round(value * STEPS_PER_POINT) / STEPS_PER_POINT : value}"`
  }
  return content === undefined ? `${tag}/>` : `${tag}>${content}</${name}>`
}

/** Black and in the report's face, as the writer sets a text that says nothing else. */
export function svgText(text: string, attributes: SvgAttributes): string {
  return svgElement(
    'text',
    attributes,
    text.replace(/[&<>"']/g, character => ENTITIES[character]!),
  )
}
