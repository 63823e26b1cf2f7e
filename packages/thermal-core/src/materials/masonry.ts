import type { MasonryExecution, ThermalMaterial } from '../types.ts'

/** A ready-made masonry: its unit material, starting thickness and joints. */
export type MasonryTemplate = {
  id: string
  name: string
  materialId: string
  thicknessMm: number
  geometry: MasonryExecution
  family: string
}

export type BrickMasonryTemplate = MasonryTemplate & {
  /** Void share in per cent as printed: a number or a range. */
  voidPct: string
  /** The row is an average of other rows, not a measured brick. */
  synthetic: boolean
  density: number
  conductivity: number
  permeability: number
}

export function masonryGeometry(
  unitWidthMm: number,
  unitHeightMm: number,
  horizontalJointMm: number,
  verticalJointMm: number,
): MasonryExecution {
  return { mode: 'masonry', unitWidthMm, unitHeightMm, horizontalJointMm, verticalJointMm }
}

/** λ of a block from the λ of its tested masonry: a 219 mm block and a 12 mm bed joint as parallel paths. */
function equivalentBlockConductivity(masonryConductivity: number, mortarConductivity: number): number {
  return (masonryConductivity - (mortarConductivity * 12) / 231) / (219 / 231)
}

type PorousCeramicTest = {
  widthMm: number
  masonryA: number
  masonryB: number
  mortarA: number
  mortarB: number
}

/** Masonry test results of porous ceramic blocks, λ in W/(m·K). */
const porousCeramicTests: readonly PorousCeramicTest[] = [
  { widthMm: 250, masonryA: 0.212, masonryB: 0.22, mortarA: 0.19, mortarB: 0.19 },
  { widthMm: 380, masonryA: 0.14, masonryB: 0.144, mortarA: 0.19, mortarB: 0.19 },
  { widthMm: 440, masonryA: 0.141, masonryB: 0.144, mortarA: 0.76, mortarB: 0.93 },
  { widthMm: 510, masonryA: 0.144, masonryB: 0.148, mortarA: 0.19, mortarB: 0.19 },
]

export const porousCeramicMaterials: readonly ThermalMaterial[] = porousCeramicTests.map(test => {
  const conductivityA = equivalentBlockConductivity(test.masonryA, test.mortarA)
  return {
    id: `porous-ceramic-${test.widthMm}`,
    name: `Керамический блок поризованный, 900 кг/м³ (${test.widthMm} мм)`,
    category: 'Блоки',
    source:
      'Плотность 900 кг/м³ и размер камня для кладки 250 × 219 мм заданы пользователем. Porotherm: μ = 0,14; эквивалентные λА/λБ приближённо восстановлены из протокола кладки с горизонтальным швом 12 мм в модели параллельных участков. ' +
      `Протокол испытаний кладки Porotherm толщиной ${test.widthMm} мм.`,
    densityKgM3: 900,
    heatCapacityKjKgC: 0.88,
    conductivityA,
    conductivityB: Math.max(conductivityA, equivalentBlockConductivity(test.masonryB, test.mortarB)),
    vaporPermeability: 0.14,
  }
})

const SAWDUST_CONCRETE_TABLE = [
  { density: 300, dry: 0.1, a: 0.15, b: 0.18, permeability: 0.31, absorptionA: 2.6, absorptionB: 3 },
  { density: 400, dry: 0.12, a: 0.18, b: 0.24, permeability: 0.26, absorptionA: 3.2, absorptionB: 3.6 },
  { density: 600, dry: 0.17, a: 0.24, b: 0.3, permeability: 0.15, absorptionA: 6.2, absorptionB: 7.2 },
]

export const sawdustConcreteMaterials: readonly ThermalMaterial[] = SAWDUST_CONCRETE_TABLE.map(row => ({
  id: `sawdust-concrete-${row.density}`,
  name: `Опилкобетон, ${row.density} кг/м³`,
  category: 'Блоки',
  source: `ОСН-АПК 2.10.22.001-04, таблица 5.4: опилкобетон без растворных швов; λ₀ = ${row.dry}, влажность А/Б = 10/15%. Отраслевой документ 2004 года для животноводческих зданий, не таблица действующего СП 50. ОСН-АПК 2.10.22.001-04`,
  densityKgM3: row.density,
  heatCapacityKjKgC: 2.3,
  conductivityA: row.a,
  conductivityB: row.b,
  vaporPermeability: row.permeability,
  heatAbsorptionA: row.absorptionA,
  heatAbsorptionB: row.absorptionB,
}))

function blockTemplates(
  family: string,
  rows: readonly (readonly [size: number, materialId: string])[],
  template: (size: number) => Pick<MasonryTemplate, 'id' | 'name' | 'thicknessMm' | 'geometry'>,
): MasonryTemplate[] {
  return rows.map(([size, materialId]) => ({ ...template(size), materialId, family }))
}

export const masonryTemplates: readonly MasonryTemplate[] = [
  ...blockTemplates(
    'autoclaved',
    [
      [300, 'sp50-m-194'],
      [400, 'sp50-m-193'],
      [500, 'sp50-m-192'],
      [600, 'sp50-m-191'],
      [800, 'sp50-m-189'],
    ],
    density => ({
      id: `autoclaved-masonry-${density}`,
      name: `Газобетонная кладка на клеевом шве, ${density} кг/м³`,
      thicknessMm: 300,
      geometry: masonryGeometry(600, 250, 2, 2),
    }),
  ),
  ...blockTemplates(
    'polystyrene',
    [
      [300, 'sp50-m-169'],
      [350, 'sp50-m-168'],
      [400, 'sp50-m-167'],
      [500, 'sp50-m-166'],
      [600, 'sp50-m-165'],
    ],
    density => ({
      id: `polystyrene-masonry-${density}`,
      name: `Кладка полистиролбетона, ${density} кг/м³ (ГОСТ 33929-2016)`,
      thicknessMm: 300,
      geometry: masonryGeometry(600, 250, 15, 15),
    }),
  ),
  ...blockTemplates(
    'ceramic',
    porousCeramicTests.map(test => [test.widthMm, `porous-ceramic-${test.widthMm}`]),
    width => ({
      id: `porous-ceramic-masonry-${width}`,
      name: `Кладка из поризованной керамики плотностью 900 кг/м³, ${width} мм`,
      thicknessMm: width,
      geometry: masonryGeometry(250, 219, 15, 0),
    }),
  ),
  ...blockTemplates(
    'expanded-clay',
    [
      [500, 'sp50-m-121'],
      [600, 'sp50-m-120'],
      [800, 'sp50-m-119'],
      [1000, 'sp50-m-118'],
      [1200, 'sp50-m-117'],
      [1400, 'sp50-m-116'],
      [1600, 'sp50-m-115'],
      [1800, 'sp50-m-114'],
    ],
    density => ({
      id: `expanded-clay-masonry-${density}`,
      name: `Кладка из керамзитных блоков, ${density} кг/м³ (на керамзитовом песке)`,
      thicknessMm: 400,
      geometry: masonryGeometry(400, 188, 12, 12),
    }),
  ),
  ...blockTemplates(
    'sawdust',
    SAWDUST_CONCRETE_TABLE.map(row => [row.density, `sawdust-concrete-${row.density}`]),
    density => ({
      id: `sawdust-masonry-${density}`,
      name: `Кладка из опилкобетона, ${density} кг/м³`,
      thicknessMm: 390,
      geometry: masonryGeometry(390, 188, 12, 12),
    }),
  ),
]

const SOLID = 'Полнотелый'
const HOLLOW = 'Пустотелый'
const FACING = 'Лицевой'

/** Code, kind as it stands in the names, density, λ, μ, void share, family. */
const brickUnitTable: readonly (readonly [string, string, number, number, number, string, string])[] = [
  ['ceramic-solid-2100', 'керамического полнотелого', 2100, 0.98, 0.09, '0', SOLID],
  ['ceramic-solid-1650', 'керамического полнотелого', 1650, 0.73, 0.11, '8–10', SOLID],
  ['silicate-solid-1875', 'силикатного полнотелого', 1875, 0.855, 0.1, '0', SOLID],
  ['ceramic-hollow-1700', 'керамического пустотелого', 1700, 0.78, 0.1, '22', HOLLOW],
  ['ceramic-hollow-1450', 'керамического пустотелого', 1450, 0.61, 0.13, '20–22', HOLLOW],
  ['ceramic-hollow-1350', 'керамического пустотелого', 1350, 0.56, 0.14, '32–35', HOLLOW],
  ['ceramic-hollow-1200', 'керамического пустотелого', 1200, 0.42, 0.14, '42', HOLLOW],
  ['ceramic-hollow-1150', 'керамического пустотелого', 1150, 0.53, 0.14, '38–40', HOLLOW],
  ['ceramic-facing-1150', 'керамического пустотелого лицевого', 1150, 0.34, 0.14, '43–45', FACING],
]

/** Mass of a brick of 250 × 120 × 65 mm, kg. Whole hundredths keep 4.095 from rounding down. */
function brickMass(density: number): string {
  const hundredths = Math.round((density * 195) / 1000)
  return `${Math.floor(hundredths / 100)},${String(hundredths % 100).padStart(2, '0')}`
}

export const brickMasonryTemplates: readonly BrickMasonryTemplate[] = brickUnitTable.map(
  ([code, kind, density, conductivity, permeability, voidPct, family]) => {
    const jointMm = family === FACING ? 10 : 12
    return {
      id: `brick-masonry-${code}`,
      name: `Кладка из кирпича ${kind}, ${density} кг/м³ (${brickMass(density)} кг/кирпич)`,
      materialId: `brick-unit-${code}`,
      thicknessMm: family === FACING ? 120 : 250,
      geometry: masonryGeometry(250, 65, jointMm, jointMm),
      family,
      voidPct,
      synthetic: code === 'silicate-solid-1875',
      density,
      conductivity,
      permeability,
    }
  },
)

/** Puts the adjectives that a brick has from the name of its masonry into the nominative. */
export function nominativeBrickName(name: string): string {
  return name.replace(
    /Кирпич (?:керамического|силикатного)(?: (?:полнотелого|пустотелого|лицевого))+/g,
    words => words.replace('ского', 'ский').replace('вого', 'вой').replaceAll('ого', 'ый'),
  )
}

export const brickUnitMaterials: readonly ThermalMaterial[] = brickMasonryTemplates.map(template => ({
  id: template.materialId,
  name: nominativeBrickName(template.name.replace('Кладка из кирпича ', 'Кирпич ')),
  category: 'Кирпич и керамика',
  source: `${
    template.synthetic
      ? 'Усреднение плотности, λБ и паропроницаемости керамических кирпичей 2100 и 1650 кг/м³ по указанию пользователя; пустотность 0%. Не нормативные характеристики силикатного кирпича.'
      : 'Таблица пользователя от 09.10.2026: отдельный кирпич без растворных швов, по приложению А ГОСТ Р 55338-2012.'
  } λА = λБ — согласованное консервативное допущение. Масса рассчитана для 250 × 120 × 65 мм.`,
  densityKgM3: template.density,
  conductivityA: template.conductivity,
  conductivityB: template.conductivity,
  vaporPermeability: template.permeability,
}))
