import type { ThermalMaterial } from '../types.ts'

const sp50TableSource = 'СП 50.13330.2024, приложение М, таблица М.1'

/** Vapour permeability of still air at room temperature, mg/(m·h·Pa). */
export const stillAirPermeability = 0.72

/** Id, name, category, ρ, c, λA, λB, μ, sA, sB. */
type Row = readonly [string, string, string, number, number, number, number, number, number, number]

const generalMaterials: readonly Row[] = [
  [
    'brick-solid',
    'Кирпич керамический полнотелый',
    'Кирпич и керамика',
    1800,
    0.88,
    0.7,
    0.81,
    0.11,
    9.2,
    10.1,
  ],
  [
    'brick-hollow',
    'Кирпич керамический пустотный',
    'Кирпич и керамика',
    1200,
    0.88,
    0.47,
    0.52,
    0.14,
    6.8,
    7.3,
  ],
  ['aerated-d500', 'Газобетон D500', 'Блоки', 500, 0.84, 0.14, 0.16, 0.23, 3.6, 4],
  ['aerated-d400', 'Газобетон D400', 'Блоки', 400, 0.84, 0.11, 0.13, 0.23, 2.9, 3.2],
  ['concrete-heavy', 'Бетон тяжёлый', 'Бетоны', 2400, 0.84, 1.92, 2.04, 0.03, 17.9, 18.7],
  ['reinforced-concrete', 'Железобетон', 'Бетоны', 2500, 0.84, 1.92, 2.04, 0.03, 17.9, 18.7],
  ['mineral-wool-40', 'Минеральная вата, 40 кг/м³', 'Утеплители', 40, 0.84, 0.041, 0.045, 0.3, 0.45, 0.49],
  ['mineral-wool-80', 'Минеральная вата, 80 кг/м³', 'Утеплители', 80, 0.84, 0.043, 0.047, 0.3, 0.64, 0.69],
  ['eps-20', 'Пенополистирол ППС, 20 кг/м³', 'Утеплители', 20, 1.34, 0.039, 0.043, 0.05, 0.36, 0.39],
  ['xps-30', 'Экструзионный пенополистирол', 'Утеплители', 30, 1.45, 0.032, 0.034, 0.008, 0.45, 0.48],
  ['wood-pine', 'Сосна поперёк волокон', 'Древесина', 500, 2.3, 0.14, 0.18, 0.06, 3.9, 4.5],
  ['gypsum-board', 'Гипсокартон', 'Листовые материалы', 800, 0.84, 0.19, 0.21, 0.075, 3.7, 4],
  ['osb', 'Плита OSB', 'Листовые материалы', 650, 2.3, 0.13, 0.15, 0.003, 3.6, 4],
  [
    'cement-plaster',
    'Штукатурка цементно-песчаная',
    'Растворы и штукатурки',
    1800,
    0.84,
    0.76,
    0.93,
    0.09,
    9.6,
    10.8,
  ],
  ['gypsum-plaster', 'Штукатурка гипсовая', 'Растворы и штукатурки', 1050, 0.84, 0.36, 0.44, 0.11, 5.1, 5.8],
  [
    'cement-mortar',
    'Раствор цементно-песчаный',
    'Растворы и штукатурки',
    1800,
    0.84,
    0.76,
    0.93,
    0.09,
    9.6,
    10.8,
  ],
]

export const baseMaterials: readonly ThermalMaterial[] = [
  ...generalMaterials.map(
    ([
      id,
      name,
      category,
      densityKgM3,
      heatCapacityKjKgC,
      conductivityA,
      conductivityB,
      vaporPermeability,
      heatAbsorptionA,
      heatAbsorptionB,
    ]) => ({
      id,
      name,
      category,
      source: sp50TableSource,
      densityKgM3,
      heatCapacityKjKgC,
      conductivityA,
      conductivityB,
      vaporPermeability,
      heatAbsorptionA,
      heatAbsorptionB,
    }),
  ),
  {
    id: 'vapor-membrane',
    name: 'Пароизоляционная мембрана',
    category: 'Мембраны',
    source: 'Паспортные массу и сопротивление паропроницанию следует задать для выбранной марки',
    surfaceMassKgM2: 0.15,
  },
]

export const manufacturerMaterials: readonly ThermalMaterial[] = [
  {
    id: 'cement-particle-board-1350',
    name: 'Цементно-стружечная плита (ЦСП), 1350 кг/м³',
    category: 'Листовые материалы',
    source:
      'ТАМАК, характеристики ЦСП: плотность для расчёта массы 1350 кг/м³, λ = 0,26, μ = 0,03; единая паспортная λ принята для А/Б, отдельные эксплуатационные значения не заявлены',
    densityKgM3: 1350,
    heatCapacityKjKgC: 1.15,
    conductivityA: 0.26,
    conductivityB: 0.26,
    vaporPermeability: 0.03,
  },
  {
    id: 'fiber-cement-board-tectiva',
    name: 'Фиброцементная плита, 1630 кг/м³',
    category: 'Листовые материалы',
    source:
      'EQUITONE [tectiva], лист характеристик 202606 и EPD: средняя сухая плотность 1630 кг/м³, λ = 0,39; μ = 0,72 / 214 мг/(м·ч·Па), приближённый пересчёт из фактора сопротивления диффузии; единая паспортная λ принята для А/Б',
    densityKgM3: 1630,
    conductivityA: 0.39,
    conductivityB: 0.39,
    vaporPermeability: stillAirPermeability / 214,
  },
  {
    id: 'laminated-birch-plywood-680',
    name: 'Фанера берёзовая ламинированная, 680 кг/м³',
    category: 'Листовые материалы',
    source:
      'WISA, UPM008CPR от 01.01.2026: берёзовая фанера с покрытием, λ = 0,17 и средняя плотность 680 кг/м³; единая паспортная λ принята для А/Б. μ = 0,004 мг/(м·ч·Па) по указанию пользователя от 09.10.2026, паспортом WISA не подтверждена',
    densityKgM3: 680,
    conductivityA: 0.17,
    conductivityB: 0.17,
    vaporPermeability: 0.004,
  },
  {
    id: 'rockwool-flor-batts-i',
    name: 'ROCKWOOL ФЛОР БАТТС И',
    category: 'Утеплители · ROCKWOOL',
    source: 'ROCKWOOL, технический лист № 212 от 01.09.2021',
    densityKgM3: 135,
    conductivityA: 0.041,
    conductivityB: 0.042,
    vaporPermeability: 0.3,
  },
  {
    id: 'tn-xps-carbon-block',
    name: 'XPS ТЕХНОНИКОЛЬ CARBON BLOCK',
    category: 'Утеплители · ТЕХНОНИКОЛЬ',
    source: 'ТЕХНОНИКОЛЬ, карточка CARBON BLOCK; λA/λБ по ГОСТ Р 59985-2022',
    densityKgM3: 26.5,
    conductivityA: 0.035,
    conductivityB: 0.036,
  },
  {
    id: 'tn-xps-carbon-prof',
    name: 'XPS ТЕХНОНИКОЛЬ CARBON PROF',
    category: 'Утеплители · ТЕХНОНИКОЛЬ',
    source: 'ТЕХНОНИКОЛЬ, карточка CARBON PROF; λA/λБ по ГОСТ Р 59985-2022',
    densityKgM3: 30,
    conductivityA: 0.035,
    conductivityB: 0.036,
  },
  {
    id: 'tn-logicpir-cx',
    name: 'LOGICPIR СХ/СХ',
    category: 'Утеплители · ТЕХНОНИКОЛЬ',
    source: 'ТЕХНОНИКОЛЬ, карточка LOGICPIR СХ/СХ; λA/λБ по ГОСТ Р 59985-2022',
    densityKgM3: 35,
    conductivityA: 0.025,
    conductivityB: 0.028,
  },
  {
    id: 'tn-technoblock-prof',
    name: 'ТЕХНОБЛОК ПРОФ',
    category: 'Утеплители · ТЕХНОНИКОЛЬ',
    source: 'ТЕХНОНИКОЛЬ, официальный технический лист ТЕХНОБЛОК ПРОФ',
    densityKgM3: 45,
    conductivityA: 0.038,
    conductivityB: 0.042,
    vaporPermeability: 0.3,
  },
  {
    id: 'bonolit-d500',
    name: 'Bonolit, газобетон D500',
    category: 'Блоки · Bonolit',
    source:
      'Bonolit, официальная карточка D500: плотность, λ0 и μ; λA/λБ, теплоёмкость, теплоусвоение и Δw — по классу газобетона D500 из СП 50.13330.2024',
    densityKgM3: 500,
    heatCapacityKjKgC: 0.84,
    conductivityA: 0.14,
    conductivityB: 0.16,
    vaporPermeability: 0.2,
    heatAbsorptionA: 3.6,
    heatAbsorptionB: 4,
  },
]

export const lightPlasterMaterials: readonly ThermalMaterial[] = [
  {
    id: 'lightweight-insulating-plaster',
    name: 'Штукатурка лёгкая теплоизоляционная',
    category: 'Растворы и штукатурки',
    source:
      'Технические данные, предоставленные пользователем 09.10.2026: λ = 0,058–0,065 Вт/(м·°С), μ = 0,20 мг/(м·ч·Па). Для расчёта принята верхняя граница λ = 0,065 для А и Б; отдельные эксплуатационные значения не предоставлены.',
    conductivityA: 0.065,
    conductivityB: 0.065,
    vaporPermeability: 0.2,
  },
]
