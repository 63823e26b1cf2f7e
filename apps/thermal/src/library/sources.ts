/*
 * Supplies the references that explain where material properties come from: standards,
 * manufacturer data, calculations and values set by the user. Fixed references are constants,
 * while the functions assemble lists for porous ceramic blocks, sawdust concrete and bricks. The
 * kind of a reference tells a normative figure from an assumption, and the conditions state the
 * limits of its use. Each call builds a new list, but the constants in it are shared objects and
 * should not be modified.
 */
import { type BrickMasonryTemplate, type DeltaWClass, masonryTemplates } from '@marlox/thermal-core'
import type { SourceReference } from './entry.ts'
import { linkTo } from './links.ts'

/**
 * Included in the lists for both porous ceramic and brick, so a change to its wording shows in
 * each of them.
 */
export const SP50_SOURCE: SourceReference = {
  label: 'СП 50.13330.2024 · приложение М и таблица 11',
  ...linkTo('sp-50'),
  date: '2024',
  kind: 'normative',
  conditions:
    'λA и λБ при условиях эксплуатации A и Б; μ в мг/(м·ч·Па); Δw по классу из таблицы 11 без поправки по сноске, если нет сорбционной влажности при 97%',
}

/**
 * Marked as calculated although it names a code of practice, because it supports a method for
 * deriving the conductivity and not a figure read from a table.
 */
export const SP345_SOURCE: SourceReference = {
  label: 'СП 345.1325800.2017 · приложение Д, с изменениями',
  ...linkTo('sp-345'),
  date: '2023',
  kind: 'calculated',
  conditions: 'Методика определения эксплуатационной теплопроводности теплоизоляции',
}

/**
 * The key type comes from the moisture class itself, without its empty case. A standard added
 * there fails to compile until it has a reference here. These references justify how a concrete is
 * classified; they are not cited for its numbers.
 */
export const STANDARD_SOURCES: Readonly<
  Record<NonNullable<DeltaWClass['supportingStandard']>, SourceReference>
> = {
  'gost-25820': {
    label: 'ГОСТ 25820-2021 · Бетоны лёгкие',
    ...linkTo('gost-25820'),
    date: '2021',
    kind: 'normative',
    conditions:
      'Подтверждает отнесение бетона на природном или искусственном пористом заполнителе к лёгким бетонам',
  },
  'gost-33929': {
    label: 'ГОСТ 33929-2016 · Полистиролбетон',
    ...linkTo('gost-33929'),
    date: '2016, изм. 1 от 2023',
    kind: 'normative',
    conditions:
      'Определяет полистиролбетон как особо лёгкий бетон на цементном вяжущем и пористом заполнителе',
  },
  'gost-26633': {
    label: 'ГОСТ 26633-2015 · Бетоны тяжёлые и мелкозернистые',
    ...linkTo('gost-26633'),
    date: '2015, изм. 1 от 2023',
    kind: 'normative',
    conditions: 'Подтверждает отнесение бетона на плотных заполнителях к тяжёлым бетонам',
  },
}

/**
 * Holds material ids, not template ids, and templates that share a material collapse into one
 * element. The wider string type lets any material id be tested without a cast.
 */
const POROUS_CERAMIC_IDS: ReadonlySet<string> = new Set(
  masonryTemplates.filter(({ family }) => family === 'ceramic').map(({ materialId }) => materialId),
)

/** Sources of a porous ceramic block, whose λ comes from tests of its masonry. */
export function porousCeramicSources(materialId: string): SourceReference[] | undefined {
  // Undefined tells the caller that the material is not a porous ceramic block, which an empty
  // list would not. The check also ensures that the link below is requested only for ids of known
  // blocks.
  if (!POROUS_CERAMIC_IDS.has(materialId)) return undefined
  // The first reference depends on the block, since its link is found by the material id; the
  // others are the same for all blocks. The density and the unit size come last as the user's own
  // input and have no link.
  return [
    {
      label: 'Porotherm · эквивалентная теплопроводность блока из протокола кладки',
      ...linkTo(materialId),
      kind: 'calculated',
      conditions:
        'Приближённая модель параллельных участков; из λ кладки исключён шов 12 мм. Для тёплого раствора λ = 0,19 (сухая) принята для А/Б; для цементного — значения СП. λБ ограничена снизу λА: пересчёт для формата 440 мм консервативный. Это не паспортная λ отдельного блока и не двумерный расчёт мостиков холода.',
    },
    {
      label: 'Porotherm · каталог: геометрия, масса и μ = 0,14',
      ...linkTo('porotherm-catalogue'),
      kind: 'manufacturer',
    },
    {
      label: 'Porotherm · рекомендации и характеристики тёплого раствора',
      ...linkTo('porotherm-outer-walls'),
      kind: 'manufacturer',
    },
    SP50_SOURCE,
    {
      label: 'Параметры поризованной керамики по указанию пользователя',
      date: '09.10.2026',
      kind: 'user',
      conditions:
        'Плотность 900 кг/м³ задана пользователем; размер камня для расчёта кладки 250 × 219 мм для всех толщин.',
    },
  ]
}

/**
 * Takes no material, so every density of sawdust concrete gets the same two references. They are
 * separate because their standing differs: the properties come from an industry document, while Δw
 * = 7.5% is an analogy accepted by the user. That figure is a permitted gain in moisture and must
 * not be used as the initial moisture.
 */
export function sawdustConcreteSources(): SourceReference[] {
  return [
    {
      label: 'ОСН-АПК 2.10.22.001-04 · таблица 5.4',
      ...linkTo('osn-apk-2-10-22-001'),
      date: '2004',
      kind: 'normative',
      conditions:
        'Характеристики самого опилкобетона без раствора: плотности 300, 400, 600 кг/м³, теплоёмкость 2,3 кДж/(кг·°С), влажность А/Б 10/15%. Отраслевой документ для животноводческих зданий; не таблица действующего СП 50.',
    },
    {
      label: 'Δw опилкобетона · расчётное значение по аналогии',
      ...linkTo('sp-50'),
      date: '10.10.2026',
      kind: 'user',
      conditions:
        'Δw = 7,5% принят пользователем по аналогии с цементным арболитом и фибролитом из таблицы 11 СП 50.13330.2024. Для опилкобетона прямой норматив отсутствует. Это допустимый прирост, а не начальная влажность.',
    },
  ]
}

/**
 * Only the first reference depends on the template; the assumption that λА equals λБ, the standard
 * and the mass calculation apply to both kinds. The mass uses a volume of 0.250 × 0.120 × 0.065 =
 * 0.00195 m³, so a density of 1875 kg/m³ gives about 3.66 kg and 1150 kg/m³ about 2.24 kg. Voids
 * must not be deducted again, because the average density already includes them.
 */
export function brickTemplateSources(template: BrickMasonryTemplate): SourceReference[] {
  // The synthetic brick has no document to link to: its density is the mean of two ceramic bricks,
  // (2100 + 1650) / 2 = 1875 kg/m³. Other bricks cite the table supplied by the user, so they are
  // marked as user data even though a standard is linked.
  return [
    template.synthetic
      ? {
          label: 'Усреднённый силикатный кирпич · указание пользователя',
          date: '09.10.2026',
          kind: 'user',
          conditions:
            'Среднее между керамическим полнотелым кирпичом 2100 и 1650 кг/м³: ρ = 1875, λБ = 0,855, μ = 0,10. Пустотность 0%. Это приближение, а не нормативные параметры силикатного кирпича.',
        }
      : {
          label: 'Таблица отдельных кирпичей пользователя · ГОСТ Р 55338-2012, приложение А',
          ...linkTo('gost-r-55338'),
          date: '09.10.2026',
          kind: 'user',
          conditions:
            'Характеристики отдельного кирпича без растворных швов из предоставленной таблицы. Для лицевого кирпича принята верхняя граница плотности 1150 кг/м³.',
        },
    {
      label: 'λА = λБ · согласованное допущение',
      date: '09.10.2026',
      kind: 'user',
      conditions:
        'Отдельная λА не приведена; для сухих условий А используется λБ как консервативное допущение.',
    },
    SP50_SOURCE,
    {
      label: 'Расчёт массы одинарного кирпича',
      kind: 'calculated',
      conditions: 'Масса = плотность × 0,250 × 0,120 × 0,065 м³. Пустоты уже учтены в средней плотности.',
    },
  ]
}
