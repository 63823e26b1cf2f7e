// Reference materials of a floor. Conductivities are in W/(m·K).

export const PIPE_WALL_CONDUCTIVITY = 0.35

/** A finish and the glue or underlay that it lies on; a support of 0 mm is none. */
export const COVERINGS = {
  tile: {
    label: 'Плитка',
    thicknessMm: 10,
    conductivity: 1,
    supportMm: 5,
    supportConductivity: 1.4,
    support: 'Сплошной клей 5 мм',
    color: '#d6c4ae',
  },
  laminate: {
    label: 'Ламинат',
    thicknessMm: 9,
    conductivity: 0.008 / 0.055,
    supportMm: 2,
    supportConductivity: 0.036,
    support: 'Вспененный полиэтилен 2 мм',
    color: '#c49e73',
  },
  engineeredWood: {
    label: 'Инженерная доска',
    thicknessMm: 15,
    conductivity: 0.14,
    supportMm: 2,
    supportConductivity: 0.2,
    support: 'Сплошной клей 2 мм',
    color: '#b58a60',
  },
  linoleum: {
    label: 'Линолеум',
    thicknessMm: 3,
    conductivity: 0.17,
    supportMm: 0,
    supportConductivity: 1,
    support: 'Прямо на стяжке',
    color: '#b7c1b0',
  },
  homogeneousLinoleum: {
    label: 'Линолеум гомогенный',
    thicknessMm: 2,
    conductivity: 0.002 / 0.01,
    supportMm: 0,
    supportConductivity: 1,
    support: 'Прямо на стяжке',
    color: '#adbcc5',
  },
  quartzVinyl: {
    label: 'Кварцвинил',
    thicknessMm: 4,
    conductivity: 0.25,
    supportMm: 0,
    supportConductivity: 1,
    support: 'Прямо на стяжке',
    color: '#c6b9a9',
  },
}

/**
 * The rows carry no thickness, because it belongs to the section and not to the material. The
 * basis text repeats the conductivity in words, so the two must be changed together.
 */
export const INSULATIONS = {
  xps: {
    label: 'Утеплитель XPS',
    shortLabel: 'XPS',
    conductivity: 0.034,
    fill: '#f7d9aa',
    stroke: '#c69756',
    basis: 'ПЕНОПЛЭКС ОСНОВА, справочное λ = 0,034 Вт/(м·К)',
  },
  stoneWool: {
    label: 'Каменная вата',
    shortLabel: 'Каменная вата',
    conductivity: 0.046,
    fill: '#e5dfad',
    stroke: '#a49e67',
    basis: 'ФЛОР БАТТС, λБ = 0,046 Вт/(м·К)',
  },
  eps: {
    label: 'Пенопласт',
    shortLabel: 'Пенопласт',
    conductivity: 0.036,
    fill: '#f0f1ed',
    stroke: '#a5aaa0',
    basis: 'KNAUF Therm Пол, λ10 = 0,036 Вт/(м·К)',
  },
}

/**
 * As with the insulations, the figure in the basis text has to follow the conductivity. The cement
 * row is what screedMaterial gives when no kind is named.
 */
export const SCREEDS = {
  cement: {
    label: 'Обычная цементная',
    shortLabel: 'Цементная стяжка',
    conductivity: 1.2,
    fill: '#e1ded6',
    basis: 'Справочная цементная стяжка, λ = 1,2 Вт/(м·К); прежний материал модели',
  },
  semiDry: {
    label: 'Полусухая',
    shortLabel: 'Полусухая стяжка',
    conductivity: 0.46,
    fill: '#e8e2d5',
    basis: 'Справочный образец ВЕРИ, плотность 1461 кг/м³, условия А (влажность 2 %), λ = 0,46 Вт/(м·К)',
  },
  concrete: {
    label: 'Бетонная заливная',
    shortLabel: 'Бетонная стяжка',
    conductivity: 1.9,
    fill: '#d6dadb',
    basis: 'Справочный бетон REHAU / EN 15377, λ = 1,9 Вт/(м·К)',
  },
}

/** The thickness is that of a newly chosen slab. */
export const SLABS = {
  monolithic: { label: 'Монолитный бетон', thicknessMm: 200 },
  hollowCore: { label: 'Пустотная плита перекрытия', thicknessMm: 220 },
  timber: { label: 'Деревянное утеплённое', thicknessMm: 200 },
}

/**
 * These unions are taken from the table keys, so a new row widens its type without another edit.
 */
export type CoveringKind = keyof typeof COVERINGS
export type InsulationKind = keyof typeof INSULATIONS
export type ScreedKind = keyof typeof SCREEDS
/**
 * A new row here also needs a branch in slabResistance, which treats a kind other than timber and
 * hollowCore as solid concrete.
 */
export type SlabKind = keyof typeof SLABS

/** The thickness is that of the finish alone, without its glue or underlay. */
export interface FloorCovering {
  /**
   * Must be a row of COVERINGS, since coveringLayers looks it up without a check.
   */
  kind: CoveringKind
  /**
   * Replaces the thickness of the table row, while the conductivity stays that of the row:
   * laminate of 7 or 12 mm conducts as the 9 mm one does.
   */
  thicknessMm: number
}

/**
 * A kind without a list here is offered in the single thickness of its COVERINGS row. A list
 * replaces that thickness rather than adding to it, so tile is offered in 14, 11 and 7 mm but not
 * in its table value of 10.
 */
const OFFERED_THICKNESSES_MM: Partial<Record<CoveringKind, number[]>> = {
  tile: [14, 11, 7],
  laminate: [7, 9, 12],
}

/**
 * Evaluated while the module loads, so both tables must stand above it. kindsOf may stand below
 * because function declarations are hoisted.
 */
export const COVERING_OPTIONS: FloorCovering[] = kindsOf(COVERINGS).flatMap(kind =>
  (OFFERED_THICKNESSES_MM[kind] ?? [COVERINGS[kind].thicknessMm]).map(thicknessMm => ({ kind, thicknessMm })),
)

/** The row ids of a table of materials, in its order. */
export function kindsOf<Kind extends string>(table: Record<Kind, unknown>): Kind[] {
  // Object.keys is typed as string[], hence the cast. Keys that are not integers come in the order
  // they were written, which fixes the order of the options.
  return Object.keys(table) as Kind[]
}

/**
 * An absent kind means XPS, so a section that names no insulation material still gets a
 * conductivity.
 */
export function insulationMaterial(kind: InsulationKind = 'xps') {
  return INSULATIONS[kind]
}

export function screedMaterial(kind: ScreedKind = 'cement') {
  return SCREEDS[kind]
}

/**
 * Splits a covering into the support below and the finish above it, each with its own
 * conductivity.
 */
export function coveringLayers(covering?: FloorCovering) {
  // A bare floor gets two layers of 0 mm. Their conductivity is 1 and not 0, because 0 / 0 in
  // layerResistance would be NaN, while 0 / 1 adds no resistance.
  if (!covering) return { supportMm: 0, supportConductivity: 1, coveringMm: 0, coveringConductivity: 1 }
  const { supportMm, supportConductivity, conductivity } = COVERINGS[covering.kind]
  return {
    supportMm,
    supportConductivity,
    coveringMm: covering.thicknessMm,
    coveringConductivity: conductivity,
  }
}

/** Thermal resistance of a uniform layer, m²·K/W. */
export function layerResistance(thicknessMm: number, conductivity: number): number {
  // Millimetres become metres first: 50 mm at 0.034 W/(m·K) gives 0.05 / 0.034 = 1.47. The
  // conductivity must not be zero.
  return thicknessMm / 1000 / conductivity
}
