/*
 * Lists the records that stand behind a material's values and tells which record backs which
 * value. materialSources builds the list in a fixed order, and propertySourceIndices computes
 * positions from that same order instead of searching for most records. Adding, removing or moving
 * a record in the first function therefore calls for a matching change in the second.
 */
import { deltaWClassRule, referenceValuesNote, type ThermalMaterial, userDeltaW } from '@marlox/thermal-core'
import type { PropertySources, SourceReference } from './entry.ts'
import { linkTo } from './links.ts'
import { SP50_SOURCE, SP345_SOURCE, STANDARD_SOURCES, sawdustConcreteSources } from './sources.ts'

/**
 * A key here makes the material a product, which has effects beyond the label: its source list
 * starts with the maker's record, gains SP345_SOURCE, and the later positions shift by two.
 */
const PRODUCT_RECORDS: Readonly<Record<string, Pick<SourceReference, 'label' | 'date' | 'conditions'>>> = {
  'cement-particle-board-1350': {
    label: 'ТАМАК · характеристики цементно-стружечной плиты',
    date: 'дата доступа 09.10.2026',
    conditions:
      'Плотность 1350 кг/м³ принята производителем для расчёта массы (диапазон 1100–1400); λ = 0,26 Вт/(м·К), μ = 0,03 мг/(м·ч·Па), c = 1,15 кДж/(кг·К). Единая паспортная λ используется для А/Б: отдельные эксплуатационные значения не заявлены. Влажность 9±3% и водопоглощение 16% не являются допустимым сезонным приростом Δw.',
  },
  'fiber-cement-board-tectiva': {
    label: 'EQUITONE [tectiva] · лист характеристик',
    date: '06.2026',
    conditions:
      'Средняя сухая плотность 1630 кг/м³, λ = 0,39 Вт/(м·К), толщины 8 и 10 мм. Единая паспортная λ используется для А/Б: отдельные эксплуатационные значения не заявлены. Данные относятся к EQUITONE [tectiva]; характеристики другой марки можно изменить. Влажность 6% при 23 °C и 80% RH не является Δw.',
  },
  'laminated-birch-plywood-680': {
    label: 'WISA · декларация UPM008CPR',
    date: '01.01.2026',
    conditions:
      'Берёзовая фанера с покрытием, 12–35 мм; средняя плотность 680 кг/м³, λ = 0,17 Вт/(м·К). Единая паспортная λ используется для А/Б: отдельные эксплуатационные значения не заявлены. Факторы сопротивления диффузии 90/220 указаны только для фанеры без покрытия. Паропроницаемость ламинированной фанеры в декларации не приведена; в расчёте используется значение пользователя.',
  },
  'rockwool-flor-batts-i': {
    label: 'ROCKWOOL · технический лист № 212',
    date: '01.09.2021',
    conditions: 'λA, λБ, μ и номинальная плотность из технического листа',
  },
  'tn-xps-carbon-block': {
    label: 'ТЕХНОНИКОЛЬ · XPS CARBON BLOCK',
    date: 'дата доступа 07.09.2026',
    conditions: 'λA и λБ по ГОСТ Р 59985-2022',
  },
  'tn-xps-carbon-prof': {
    label: 'ТЕХНОНИКОЛЬ · XPS CARBON PROF',
    date: 'дата доступа 07.09.2026',
    conditions: 'Эксплуатационные λA и λБ',
  },
  'tn-logicpir-cx': {
    label: 'ТЕХНОНИКОЛЬ · LOGICPIR СХ/СХ',
    date: 'дата доступа 07.09.2026',
    conditions: 'λA и λБ по ГОСТ Р 59985-2022',
  },
  'tn-technoblock-prof': {
    label: 'ТЕХНОНИКОЛЬ · ТЕХНОБЛОК ПРОФ',
    date: 'дата доступа 07.09.2026',
    conditions: 'Эксплуатационные λA и λБ из карточки продукта',
  },
  'bonolit-d500': {
    label: 'Bonolit · газобетон D500',
    date: 'дата доступа 07.09.2026',
    conditions:
      'Плотность, λ0 = 0,12 Вт/(м·К) и μ = 0,20 по карточке; λA/λБ — справочные значения для газобетона D500',
  },
}

/** Records of the manufacturers' products by material id. */
export const manufacturerSources: ReadonlyMap<string, SourceReference> = new Map(
  Object.entries(PRODUCT_RECORDS).map(([id, record]) => [
    id,
    { ...record, ...linkTo(id), kind: 'manufacturer' },
  ]),
)

/**
 * The order is fixed: the first record covers conductivity and permeability at position 0, the
 * second covers the user's Δw at position 1.
 */
const INSULATING_PLASTER_SOURCES: readonly SourceReference[] = [
  {
    label: 'Лёгкая теплоизоляционная штукатурка · технические данные пользователя',
    date: '09.10.2026',
    kind: 'user',
    conditions:
      'Пользователь предоставил λ = 0,058–0,065 Вт/(м·°С) и μ = 0,20 мг/(м·ч·Па). Для расчёта по умолчанию принята верхняя граница λ = 0,065 для А и Б; диапазон не разделён на условия эксплуатации. Значения редактируются. Плотность не предоставлена.',
  },
  {
    label: 'Лёгкая штукатурка · расчётное допустимое увлажнение',
    date: '09.10.2026',
    kind: 'user',
    conditions:
      'Δw = 2% — расчётное значение, заданное пользователем. Это допустимый сезонный прирост влажности, а не общая влажность материала и не значение таблицы СП. Значение доступно для редактирования.',
  },
]

/** Where the vapour permeability of single materials comes from. */
const PERMEABILITY_SOURCES: Readonly<Record<string, SourceReference>> = {
  'sp50-m-161': {
    label: 'Паропроницаемость вермикулитобетона 800 кг/м³ · значение пользователя',
    date: '09.10.2026',
    kind: 'user',
    conditions: 'μ = 0,13 мг/(м·ч·Па) задана пользователем. Значение доступно для редактирования.',
  },
  'fiber-cement-board-tectiva': {
    label: 'EQUITONE [tectiva] · EPD, пересчёт паропроницаемости',
    ...linkTo('fiber-cement-board-tectiva-epd'),
    kind: 'calculated',
    conditions:
      'Фактор сопротивления диффузии μ = 214 (безразмерный), EN ISO 12572. Приближённая паропроницаемость = 0,72 / 214 ≈ 0,00336 мг/(м·ч·Па); 0,72 — принятая паропроницаемость неподвижного воздуха при комнатной температуре. Это пересчёт, а не непосредственно измеренная по СП паропроницаемость.',
  },
  'laminated-birch-plywood-680': {
    label: 'Паропроницаемость ламинированной фанеры · значение пользователя',
    date: '09.10.2026',
    kind: 'user',
    conditions:
      'μ = 0,004 мг/(м·ч·Па) задана пользователем. Официальный паспорт, подтверждающий это значение для выбранной марки и покрытия, не предоставлен. Значение можно изменить.',
  },
}

/**
 * Supplies just the wording of the Δw label. The order of the tests matters: 'gypsum-plaster' has
 * to be recognised before the general "гипс" test, which would call it plasterboard. A material
 * that fits no test is labelled as wood, so a new kind of material with a user Δw needs its own
 * line.
 */
function deltaWSubject({ id, name }: ThermalMaterial): string {
  if (id === 'tn-logicpir-cx' || /пенополиизоцианурат/i.test(name)) return 'PIR'
  if (id === 'osb') return 'OSB'
  if (/фанер/i.test(name)) return 'Фанера'
  if (id === 'gypsum-plaster') return 'Гипсовая штукатурка'
  if (/гипс/i.test(name)) return 'Гипсокартон'
  if (id === 'cement-particle-board-1350') return 'ЦСП'
  if (id === 'fiber-cement-board-tectiva') return 'Фиброцементная плита'
  return /хризотилцемент/i.test(name) ? 'Хризотилцементные листы' : 'Древесина'
}

/**
 * The manufacturer argument should be the manufacturerSources entry for this id.
 * propertySourceIndices looks the id up in that map by itself, and the two have to agree on
 * whether the material is a product.
 */
export function materialSources(
  material: ThermalMaterial,
  manufacturer: SourceReference | undefined,
): SourceReference[] {
  if (material.id.startsWith('sawdust-concrete-')) return sawdustConcreteSources()
  // The copy keeps a caller that changes its list from altering the shared constant.
  if (material.id === 'lightweight-insulating-plaster') return [...INSULATING_PLASTER_SOURCES]
  // The norm, SP50_SOURCE, lands at position 1 for a product and at 0 otherwise. The records below
  // are appended after three entries or after one.
  const sources = manufacturer ? [manufacturer, SP50_SOURCE, SP345_SOURCE] : [SP50_SOURCE]
  const permeability = PERMEABILITY_SOURCES[material.id]
  if (permeability) sources.push(permeability)
  const deltaW = userDeltaW(material)
  // The comparison with undefined lets a Δw of 0 through, which a plain truth test would drop.
  if (deltaW !== undefined)
    sources.push({
      label: `${deltaWSubject(material)} · расчётное допустимое увлажнение`,
      date: '09.10.2026',
      kind: 'user',
      conditions: `Δw = ${deltaW}% — расчётное значение, заданное пользователем. Это допустимый сезонный прирост влажности, а не общая влажность материала и не значение таблицы СП.`,
    })
  const standard = deltaWClassRule(material)?.supportingStandard
  if (standard) sources.push(STANDARD_SOURCES[standard])
  // The note goes last, so it moves none of the computed positions. It is found by its kind, not
  // by its place.
  const note = referenceValuesNote(material.id)
  if (note) sources.push({ label: 'Справочные значения', kind: 'reference', conditions: `Принятые ${note}.` })
  return sources
}

/** Which record of `materialSources` stands behind each value of a material. */
export function propertySourceIndices(
  material: ThermalMaterial,
  sources: readonly SourceReference[],
): PropertySources {
  const isProduct = manufacturerSources.has(material.id)
  // Position of SP50_SOURCE, used for a Δw that does not come from the user.
  const norm = isProduct ? 1 : 0
  const ownPermeability = material.id in PERMEABILITY_SOURCES
  // Without a 'reference' record findIndex gives -1, which Math.max turns into 0, the first record
  // of the list.
  const conductivity = Math.max(
    0,
    sources.findIndex(({ kind }) => kind === 'reference'),
  )
  // A product's density stays with the maker's record even when its conductivities point to a
  // reference record. For other materials it follows the conductivities.
  const general = isProduct ? 0 : conductivity
  // Take 'fiber-cement-board-tectiva' with a user Δw: the maker and the two norms fill 0 to 2, its
  // permeability record takes 3, and Δw gets 3 + 1 = 4. For 'cement-particle-board-1350', which
  // has no permeability record, Δw gets 3.
  const userMoisture = (isProduct ? 3 : 1) + (isProduct && ownPermeability ? 1 : 0)
  // The keys must be property names of ThermalMaterial, because the filter below reads the
  // material's values through them.
  const positions = {
    conductivityA: conductivity,
    conductivityB: conductivity,
    vaporPermeability: ownPermeability ? (isProduct ? 3 : 1) : general,
    allowableMoistureIncreasePct: userDeltaW(material) === undefined ? norm : userMoisture,
    densityKgM3: general,
  }
  // A property whose value is missing or not finite gets no position, so no source is cited for a
  // value that does not exist. A membrane stripped of its Δw by materialEntry loses that key here.
  return Object.fromEntries(
    Object.entries(positions).filter(([property]) =>
      Number.isFinite(material[property as keyof typeof positions]),
    ),
  )
}
