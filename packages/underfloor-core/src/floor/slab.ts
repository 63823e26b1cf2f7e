import type { SlabKind } from './materials.ts'

export interface FloorSlab {
  kind: SlabKind
  thicknessMm: number
}

/** The two decks of a timber floor together; the floor must be thicker. */
export const TIMBER_DECKS_MM = 40

// W/(m·K), SP 50.13330.2024, conditions Б.
const CONCRETE_CONDUCTIVITY = 2.04
const WOOD_CONDUCTIVITY = 0.18
const WOOL_CONDUCTIVITY = 0.044

/** Thickness, m, and resistance of closed air layers, heat flowing down (SP 50.13330.2024, table Г.1). */
const AIR_LAYER_RESISTANCES = [
  [0, 0],
  [0.01, 0.14],
  [0.02, 0.15],
  [0.03, 0.16],
  [0.05, 0.17],
  [0.1, 0.18],
  [0.15, 0.19],
  [0.3, 0.19],
] as const

const HOLLOW_CORE_STRIPS = 2048

/** m²·K/W. */
export function airLayerResistance(thicknessM: number): number {
  const above = AIR_LAYER_RESISTANCES.findIndex(([thickness], index) => index > 0 && thickness >= thicknessM)
  if (above < 0) return AIR_LAYER_RESISTANCES.at(-1)![1]
  const [fromM, from] = AIR_LAYER_RESISTANCES[above - 1]!
  const [toM, to] = AIR_LAYER_RESISTANCES[above]!
  return from + ((to - from) * (thicknessM - fromM)) / (toM - fromM)
}

/** Two decks in series with a core of beams, 50 mm in every 600, and wool between them. */
function timberResistance(thicknessM: number): number {
  const decksM = TIMBER_DECKS_MM / 1000
  const coreConductivity = WOOD_CONDUCTIVITY / 12 + (WOOL_CONDUCTIVITY * 11) / 12
  return decksM / WOOD_CONDUCTIVITY + (thicknessM - decksM) / coreConductivity
}

/** Parallel vertical strips over one void of a 220 mm slab (Ø159 at 185 mm), scaled to the thickness. */
function hollowCoreResistance(thicknessM: number): number {
  const radius = (thicknessM * 159) / 220 / 2
  const pitch = (thicknessM * 185) / 220
  let conductance = 0
  for (let strip = 0; strip < HOLLOW_CORE_STRIPS; strip++) {
    const offset = ((strip + 0.5) * pitch) / HOLLOW_CORE_STRIPS - pitch / 2
    const voidM = Math.abs(offset) < radius ? 2 * Math.sqrt(radius ** 2 - offset ** 2) : 0
    conductance += 1 / ((thicknessM - voidM) / CONCRETE_CONDUCTIVITY + airLayerResistance(voidM))
  }
  return HOLLOW_CORE_STRIPS / conductance
}

/** m²·K/W, without the exchange at its faces. */
export function slabResistance({ kind, thicknessMm }: FloorSlab): number {
  const thicknessM = thicknessMm / 1000
  if (kind === 'timber') return timberResistance(thicknessM)
  if (kind === 'hollowCore') return hollowCoreResistance(thicknessM)
  return thicknessM / CONCRETE_CONDUCTIVITY
}

/** The uniform layer that stands for the slab in the section. */
export function slabLayer(slab?: FloorSlab): { thicknessMm: number; conductivity: number } {
  if (!slab) return { thicknessMm: 0, conductivity: CONCRETE_CONDUCTIVITY }
  return { thicknessMm: slab.thicknessMm, conductivity: slab.thicknessMm / 1000 / slabResistance(slab) }
}
