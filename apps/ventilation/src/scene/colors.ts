/**
 * Colours of the scene as hex strings, and a blend of any such colour towards the background grey.
 */
export const SELECTION_BLUE = '#0B63F6'
export const ACTIVE_GROUP_RED = '#FF2D2D'
export const LINE_BLACK = '#111111'
export const SELECTION_GLOW = '#0647bf'
export const ACTIVE_GROUP_GLOW = '#b80000'
export const NO_GLOW = '#000000'

export const AXIS_COLORS = { x: '#c14d43', y: '#438e58', z: '#4777a9' }

const BACKGROUND_GREY = [209, 213, 219]

/** The colour of an object that belongs to another system than the active one. */
export function mutedColor(color: string, share = 0.65): string {
  // Expects '#rrggbb'. For '#111111' red becomes 17 + (209 - 17) * 0.65 = 141.8, rounded to 142,
  // which is '8e'.
  const channels = BACKGROUND_GREY.map((grey, index) => {
    const own = Number.parseInt(color.slice(1 + 2 * index, 3 + 2 * index), 16)
    return Math.round(own + (grey - own) * share)
  })
  return `#${channels.map(channel => channel.toString(16).padStart(2, '0')).join('')}`
}
