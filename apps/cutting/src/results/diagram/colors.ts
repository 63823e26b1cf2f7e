export const DIAGRAM_COLORS = {
  cut: '#b34436',
  trim: '#91999d',
  reusable: '#eff6f0',
  reusableHatch: '#aac8b5',
  waste: '#f4eeee',
  wasteHatch: '#c9b9b6',
}

const PART_COLORS = ['#c8dfd1', '#d7e7ee', '#e8dfc9', '#dcd9eb', '#cce4df', '#e9d7cf']

/** All pieces of a part row have one colour, on every board. */
export function partColor(partId: string): string {
  let hash = 0
  for (const character of partId) hash = (hash * 31 + character.charCodeAt(0)) >>> 0
  return PART_COLORS[hash % PART_COLORS.length]!
}

export function remnantColors(reusable: boolean): { ground: string; hatch: string } {
  return reusable
    ? { ground: DIAGRAM_COLORS.reusable, hatch: DIAGRAM_COLORS.reusableHatch }
    : { ground: DIAGRAM_COLORS.waste, hatch: DIAGRAM_COLORS.wasteHatch }
}

/** The hatch of a remnant as a CSS background. */
export function legendSwatch(reusable: boolean): string {
  const { ground, hatch } = remnantColors(reusable)
  // A gradient runs across its stripes; these lean by 35°, as in the diagrams.
  return `repeating-linear-gradient(125deg, ${ground} 0 4px, ${hatch} 4px 5px)`
}
