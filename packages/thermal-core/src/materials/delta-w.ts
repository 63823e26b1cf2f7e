import type { ThermalMaterial } from '../types.ts'

/** Class of SP 50.13330.2024, table 11: allowable seasonal increase of moisture content Δw. */
export type DeltaWClass = {
  valuePct: number
  label: string
  /** Product standard of the class. */
  supportingStandard?: 'gost-33929' | 'gost-25820' | 'gost-26633'
}

type NamedMaterial = Pick<ThermalMaterial, 'name' | 'category'>

type ClassRule = DeltaWClass & { matches: (name: string, category: string, both: string) => boolean }

const EXTRUDED_POLYSTYRENE = /экструзионн.*пенополистир|(?<![a-z0-9_])xps(?![a-z0-9_])/s
const PHENOL_RESOLE = /фенольно.?резоль|резольно.?фенол/s
const MINERAL_WOOL = /минераловат|стекловат|rockwool|техноблок|минеральн.*ват|каменн.*волок|стеклянн.*волок/s
const BRICK_MASONRY = /кирпичн.*кладк/s
const CLAY_MASONRY = /кирпич.*(?:глинян|керамическ)|(?:глинян|керамическ).*кирпич|керамическ.*блок/s

/** The first class that holds is the material's: extruded polystyrene must come before expanded, and so on. */
const CLASS_RULES: ClassRule[] = [
  {
    valuePct: 1.5,
    label: 'Экструзионный пенополистирол',
    matches: (_name, _category, both) => EXTRUDED_POLYSTYRENE.test(both),
  },
  {
    valuePct: 1.5,
    label: 'Пеногазостекло',
    matches: (_name, _category, both) => /пеногазостек|пеностек/.test(both),
  },
  {
    valuePct: 50,
    label: 'Фенольно-резольный пенопласт',
    matches: (_name, _category, both) => PHENOL_RESOLE.test(both),
  },
  {
    valuePct: 3,
    label: 'Минераловатные плиты и маты',
    matches: (_name, _category, both) => MINERAL_WOOL.test(both),
  },
  {
    valuePct: 7.5,
    label: 'Фибролит и арболит цементные',
    matches: (_name, _category, both) => /фибролит|арболит/.test(both),
  },
  {
    valuePct: 5,
    label: 'Лёгкие бетоны на пористых заполнителях',
    supportingStandard: 'gost-33929',
    matches: (_name, _category, both) => both.includes('полистиролбетон'),
  },
  {
    valuePct: 6,
    label: 'Ячеистые бетоны',
    matches: name => /ячеист|газобет|пенобет|газосиликат|газо- и пенозолобетон/.test(name),
  },
  {
    valuePct: 5,
    label: 'Лёгкие бетоны на пористых заполнителях',
    supportingStandard: 'gost-25820',
    matches: (_name, category, both) =>
      category === 'бетоны на заполнителях из пористых горных пород' ||
      /керамзитобет|шунгизитобет|перлитобет|шлакопемзобет/.test(both),
  },
  {
    valuePct: 1.5,
    label: 'Кладка из глиняного кирпича и керамических блоков',
    matches: (name, category) =>
      (BRICK_MASONRY.test(category) && /глинян|керамическ/.test(name)) || CLAY_MASONRY.test(name),
  },
  {
    valuePct: 2,
    label: 'Кладка из силикатного кирпича',
    matches: (name, category) =>
      (BRICK_MASONRY.test(category) && name.includes('силикатн')) ||
      /силикатн.*кирпич|кирпич.*силикатн/s.test(name),
  },
  {
    valuePct: 25,
    label: 'Пенополистирол и пенополиуретан',
    matches: (_name, _category, both) => /пенополистирол|пенополиуретан/.test(both),
  },
  {
    valuePct: 3,
    label: 'Теплоизоляционные засыпки из керамзита, шунгизита и шлака',
    matches: (name, category) => category === 'засыпки' && /керамзит|шунгизит|шлак|аглопорит/.test(name),
  },
  {
    valuePct: 2,
    label: 'Тяжёлый бетон',
    supportingStandard: 'gost-26633',
    matches: name =>
      /тяжелый бетон|бетон тяжел|железобетон|бетон на гравии или щебне из природного камня/.test(name),
  },
  {
    valuePct: 2,
    label: 'Цементно-песчаный раствор',
    matches: name => /^(?:раствор|штукатурка) цементно-песчан/.test(name),
  },
]

/** Russian has no case rules of its own; naming the locale would only make this ten times slower. */
export function foldRussianCase(text: string): string {
  return text.toLowerCase().replaceAll('ё', 'е')
}

export function deltaWClassRule(material: NamedMaterial): DeltaWClass | undefined {
  const name = foldRussianCase(material.name)
  const category = foldRussianCase(material.category)
  const rule = CLASS_RULES.find(candidate => candidate.matches(name, category, `${name} ${category}`))
  if (!rule) return undefined
  const { matches: _, ...deltaWClass } = rule
  return deltaWClass
}

/** Δw set for particular materials outside table 11, %; it takes precedence over the class value. */
export function userDeltaW({ id, name, category }: NamedMaterial & { id: string }): number | undefined {
  const lowerName = name.toLowerCase()
  if (id.startsWith('sawdust-concrete-')) return 7.5
  if (id === 'tn-logicpir-cx' || lowerName.includes('пенополиизоцианурат')) return 1.5
  if (id === 'lightweight-insulating-plaster') return 2
  if (id === 'osb') return 5
  if (lowerName.includes('фанер')) return 6
  if (
    ['gypsum-plaster', 'gypsum-board', 'sp50-m-053', 'sp50-m-054'].includes(id) ||
    /^гипсовые строительные (?:плиты|листы)/.test(lowerName)
  )
    return 0.3
  if (id === 'cement-particle-board-1350') return 4
  if (id === 'fiber-cement-board-tectiva') return 4.8
  if (lowerName.includes('хризотилцемент')) return 2.2
  if (category === 'Древесина') return 8
  if (category === 'Дерево и изделия из него' && !/фанер|плит|дсп|двп|osb|осп/.test(lowerName)) return 8
  return undefined
}
