/** A membrane of a named maker; values are those of its data sheet. */
export type ManufacturerMembrane = {
  /**
   * Unique within manufacturerMembranes and written as maker prefix plus product, such as
   * 'isospan-b-fix' or 'tn-alpha-top'. The products lists of membranePurposes repeat these ids as
   * plain strings that the compiler does not compare, so a renamed id has to be changed in both
   * places.
   */
  id: string
  /**
   * The maker's spelling, which for Изоспан mixes a Cyrillic word with Latin type letters. Someone
   * typing the letters in Cyrillic would not hit it, which is why the aliases carry such
   * spellings.
   */
  name: string
  /**
   * Says in words what the product is. Measured figures belong in conditions, next to the standard
   * or the limits they depend on.
   */
  description: string
  /**
   * Lower-case search words: the product name with its letters in Cyrillic, followed by general
   * words for the kind of film. "Пленка" is spelled with "е", matching text from which "ё" has
   * been folded away. 'isospan-fx' lists both "изоспан фх" and "изоспан fx".
   */
  aliases: readonly string[]
  /**
   * Free text for places of use, not a closed set of values: besides walls and roofs there are
   * entries such as "Тёплые полы" and "Плоские кровли". A typing error here would pass the
   * compiler.
   */
  applications: readonly string[]
  /**
   * Required even when no figure is given, since it then explains why the numeric fields are
   * empty. It also holds what a single number cannot: "12 (-5/+26)" is stored as 12, and the
   * limits "≥ 100" and "≤ 0,06" are stored as 100 and 0.06. Tolerances and inequality signs
   * survive in this text alone, so the two have to be updated together.
   */
  conditions: string
  /** m²·h·Pa/mg */
  fixedVaporResistance?: number
  /**
   * Grams of vapour passing through one square metre in a day. A larger value means a more open
   * film, the reverse of fixedVaporResistance. The figure depends on the vapour pressure
   * difference of the test, so it cannot be turned into a resistance without knowing that
   * difference. 'isospan-aq-proff' therefore has 450 here and no resistance, while
   * 'tn-alpha-prof-ng' states both.
   */
  vaporFluxGm2Day?: number
  /**
   * Thickness in metres of a still air layer that resists vapour as much as the film does. For
   * 'tn-alpha-top' the stated limit "< 0,1 м" is kept as 0.1. It is a length and not a resistance
   * in m²·h·Pa/mg, so it must not be copied into fixedVaporResistance.
   */
  equivalentAirLayerThicknessM?: number
  /**
   * Permeability of the substance in mg/(m·h·Pa), independent of how thick the film is. A
   * resistance follows only after dividing the thickness in metres by it. 'tn-technobarrier' gives
   * 0.0000055 but no thicknessMm, so its resistance field stays empty.
   */
  vaporPermeability?: number
  /**
   * Kilograms per square metre, whereas most sheets quoted here speak of grams: 85 г/м² becomes
   * 0.085 and 200 г/м² becomes 0.2. The 4 of 'tn-technobarrier' is already in kilograms. This is a
   * mass per area, not a density.
   */
  surfaceMassKgM2?: number
  /**
   * Millimetres, so divide by 1000 before combining it with values per metre. For 'isospan-rs' the
   * mass 0.085 over 0.00034 m gives a density of 250 kg/m³. Left out where no thickness is quoted,
   * and a reader must not take the gap for zero.
   */
  thicknessMm?: number
}

/**
 * A numeric field is left out when no figure is known, so users of the list have to handle
 * undefined: 'isospan-as' has no vapour figure at all. The "fix" variants repeat the values of
 * their base product as separate literals, so a corrected resistance of 'isospan-b' has to be
 * entered in 'isospan-b-fix' too. For 'isospan-d-fix' the conditions say outright that the value
 * belongs to the base material of series D.
 */
export const manufacturerMembranes: readonly ManufacturerMembrane[] = [
  {
    id: 'isospan-b',
    name: 'Изоспан B',
    description: 'Двухслойная пароизоляция для утеплённых кровель, стен и перекрытий.',
    aliases: ['изоспан б', 'пароизоляция', 'пленка'],
    applications: ['Стены', 'Кровли', 'Перекрытия'],
    fixedVaporResistance: 12,
    conditions: 'Rп = 12 (-5/+26) м²·ч·Па/мг при 20 °C и 50% RH, ГОСТ 25898-2020',
  },
  {
    id: 'isospan-b-fix',
    name: 'Изоспан B fix',
    description: 'Пароизоляция с интегрированной соединительной лентой.',
    aliases: ['изоспан б фикс', 'пароизоляция', 'пленка'],
    applications: ['Стены', 'Кровли', 'Перекрытия'],
    fixedVaporResistance: 12,
    conditions: 'Rп = 12 (-5/+26) м²·ч·Па/мг при 20 °C и 50% RH, ГОСТ 25898-2020',
  },
  {
    id: 'isospan-c',
    name: 'Изоспан C',
    description: 'Паро- и гидроизоляция с шероховатой антиконденсатной поверхностью.',
    aliases: ['изоспан с', 'пароизоляция', 'гидроизоляция'],
    applications: ['Стены', 'Кровли', 'Перекрытия', 'Полы'],
    fixedVaporResistance: 12,
    conditions: 'Rп = 12 (-5/+26) м²·ч·Па/мг при 20 °C и 50% RH, ГОСТ 25898-2020',
  },
  {
    id: 'isospan-d',
    name: 'Изоспан D',
    description: 'Паро-гидроизоляция повышенной прочности для кровель и перекрытий.',
    aliases: ['изоспан д', 'пароизоляция', 'гидроизоляция'],
    applications: ['Кровли', 'Перекрытия'],
    fixedVaporResistance: 12,
    conditions: 'Rп = 12 (-5/+26) м²·ч·Па/мг при 20 °C и 50% RH, ГОСТ 25898-2020',
  },
  {
    id: 'isospan-d-fix',
    name: 'Изоспан D fix',
    description: 'Паро-гидроизоляция повышенной прочности с интегрированной лентой.',
    aliases: ['изоспан д фикс', 'пароизоляция', 'гидроизоляция'],
    applications: ['Кровли', 'Перекрытия'],
    fixedVaporResistance: 12,
    conditions: 'Rп для базового материала серии D = 12 (-5/+26) м²·ч·Па/мг, ГОСТ 25898-2020',
  },
  {
    id: 'isospan-rs',
    name: 'Изоспан RS',
    description: 'Армированная паро-гидроизоляция.',
    aliases: ['изоспан рс', 'армированная пароизоляция'],
    applications: ['Стены', 'Кровли', 'Перекрытия'],
    fixedVaporResistance: 18,
    surfaceMassKgM2: 0.085,
    thicknessMm: 0.34,
    conditions: 'Rп = 18 (-13/+20) м²·ч·Па/мг; масса 85 г/м²; толщина 0,34 мм',
  },
  {
    id: 'isospan-rs-fix',
    name: 'Изоспан RS fix',
    description: 'Армированная пароизоляция с двойной интегрированной лентой.',
    aliases: ['изоспан рс фикс', 'армированная пароизоляция'],
    applications: ['Стены', 'Кровли', 'Перекрытия'],
    fixedVaporResistance: 18,
    surfaceMassKgM2: 0.085,
    thicknessMm: 0.34,
    conditions: 'Rп = 18 (-13/+20) м²·ч·Па/мг; масса 85 г/м²; толщина 0,34 мм',
  },
  {
    id: 'isospan-rm',
    name: 'Изоспан RM',
    description: 'Армированная паро-гидроизоляция для конструкций с повышенной нагрузкой.',
    aliases: ['изоспан рм', 'армированная пароизоляция'],
    applications: ['Стены', 'Кровли', 'Перекрытия', 'Полы'],
    fixedVaporResistance: 18,
    conditions: 'Rп = 18 (-13/+20) м²·ч·Па/мг при 20 °C и 50% RH, ГОСТ 25898-2020',
  },
  {
    id: 'isospan-dm',
    name: 'Изоспан DM',
    description: 'Высокопрочная паро-гидроизоляция с антиконденсатной поверхностью.',
    aliases: ['изоспан дм', 'антиконденсатная мембрана'],
    applications: ['Стены', 'Кровли', 'Перекрытия'],
    fixedVaporResistance: 37,
    conditions: 'Rп = 37 (-30/+43) м²·ч·Па/мг при 20 °C и 50% RH, ГОСТ 25898-2020',
  },
  {
    id: 'isospan-fs',
    name: 'Изоспан FS',
    description: 'Отражающая паро-гидроизоляция с металлизированной поверхностью.',
    aliases: ['изоспан фс', 'фольгированная пароизоляция'],
    applications: ['Стены', 'Кровли', 'Перекрытия'],
    fixedVaporResistance: 18,
    conditions: 'Rп = 18 (-11/+62) м²·ч·Па/мг при 20 °C и 50% RH, ГОСТ 25898-2020',
  },
  {
    id: 'isospan-rf',
    name: 'Изоспан RF',
    description: 'Отражающая армированная паро-гидроизоляция.',
    aliases: ['изоспан рф', 'фольгированная пароизоляция'],
    applications: ['Стены', 'Кровли', 'Перекрытия'],
    fixedVaporResistance: 37,
    conditions: 'Rп = 37 (-30/+43) м²·ч·Па/мг при 20 °C и 50% RH, ГОСТ 25898-2020',
  },
  {
    id: 'isospan-fd',
    name: 'Изоспан FD',
    description: 'Отражающая паро-гидроизоляция повышенной прочности.',
    aliases: ['изоспан фд', 'фольгированная пароизоляция'],
    applications: ['Стены', 'Кровли', 'Перекрытия'],
    fixedVaporResistance: 37,
    conditions: 'Rп = 37 (-30/+43) м²·ч·Па/мг при 20 °C и 50% RH, ГОСТ 25898-2020',
  },
  {
    id: 'isospan-fx',
    name: 'Изоспан FX',
    description: 'Отражающая тепло-паро-гидроизоляция из вспененного полиэтилена.',
    aliases: ['изоспан фх', 'изоспан fx', 'фольгированная изоляция'],
    applications: ['Стены', 'Кровли', 'Перекрытия', 'Тёплые полы'],
    fixedVaporResistance: 12,
    conditions: 'Rп = 12 (-7/+26) м²·ч·Па/мг при 20 °C и 50% RH, ГОСТ 25898-2020',
  },
  {
    id: 'isospan-aq-proff',
    name: 'Изоспан AQ proff',
    description: 'Усиленная гидро-ветрозащитная паропроницаемая мембрана.',
    aliases: ['изоспан аква проф', 'диффузионная мембрана', 'ветрозащита'],
    applications: ['Стены', 'Кровли', 'Вентилируемые фасады'],
    vaporFluxGm2Day: 450,
    surfaceMassKgM2: 0.185,
    thicknessMm: 0.63,
    conditions: 'Паропроницаемость 450 ±100 г/(м²·сут); масса 185 г/м²; толщина 0,63 мм',
  },
  {
    id: 'isospan-aq-150-proff',
    name: 'Изоспан AQ 150 proff',
    description: 'Гидро-ветрозащитная паропроницаемая мембрана профессиональной серии.',
    aliases: ['изоспан аква 150', 'диффузионная мембрана', 'ветрозащита'],
    applications: ['Стены', 'Кровли', 'Вентилируемые фасады'],
    conditions: 'Производитель публикует диффузионные характеристики; совместимое Rп в карточке не указано',
  },
  {
    id: 'isospan-as-130',
    name: 'Изоспан AS 130',
    description: 'Трёхслойная гидро-ветрозащитная паропроницаемая мембрана.',
    aliases: ['изоспан ас 130', 'диффузионная мембрана', 'ветрозащита'],
    applications: ['Стены', 'Кровли'],
    conditions: 'Совместимое с расчётным ядром Rп в карточке производителя не указано',
  },
  {
    id: 'isospan-as',
    name: 'Изоспан AS',
    description: 'Гидро-ветрозащитная паропроницаемая мембрана.',
    aliases: ['изоспан ас', 'диффузионная мембрана', 'ветрозащита'],
    applications: ['Стены', 'Кровли'],
    conditions: 'Совместимое с расчётным ядром Rп в карточке производителя не указано',
  },
  {
    id: 'isospan-am',
    name: 'Изоспан AM',
    description: 'Гидро-ветрозащитная мембрана для монтажа по утеплителю.',
    aliases: ['изоспан ам', 'диффузионная мембрана', 'ветрозащита'],
    applications: ['Стены', 'Кровли'],
    conditions: 'Совместимое с расчётным ядром Rп в карточке производителя не указано',
  },
  {
    id: 'tn-alpha-prof-ng',
    name: 'ТЕХНОНИКОЛЬ АЛЬФА ПРОФ НГ',
    description: 'Негорючая ветрогидрозащитная мембрана для навесных фасадов.',
    aliases: ['альфа проф нг', 'негорючая мембрана', 'ветрозащита'],
    applications: ['Вентилируемые фасады'],
    fixedVaporResistance: 0.06,
    vaporFluxGm2Day: 1400,
    surfaceMassKgM2: 0.2,
    conditions: 'Rп ≤ 0,06 м²·ч·Па/мг; паропроницаемость ≥1400 г/(м²·сут); масса 200 г/м²',
  },
  {
    id: 'tn-master-barrier-4',
    name: 'ТЕХНОНИКОЛЬ МАСТЕР БАРЬЕР 4.0',
    description: 'Четырёхслойная фольгированная пароизоляция.',
    aliases: ['мастер барьер', 'альфа барьер', 'пароизоляция'],
    applications: ['Стены', 'Кровли', 'Перекрытия'],
    fixedVaporResistance: 100,
    conditions: 'Rп ≥ 100 м²·ч·Па/мг, ГОСТ Р 59150-2020',
  },
  {
    id: 'tn-vapor-film',
    name: 'Плёнка пароизоляционная ТЕХНОНИКОЛЬ',
    description: 'Полиэтиленовая пароизоляционная плёнка для кровельного пирога.',
    aliases: ['технониколь пленка', 'пароизоляция', 'полиэтилен'],
    applications: ['Кровли', 'Стены', 'Перекрытия'],
    fixedVaporResistance: 7.3,
    conditions: 'Rп ≥ 7,3 м²·ч·Па/мг, ГОСТ 25898-2020',
  },
  {
    id: 'tn-alpha-top',
    name: 'ТЕХНОНИКОЛЬ АЛЬФА ТОП',
    description: 'Двухслойная диффузионная гидро-ветрозащитная мембрана.',
    aliases: ['альфа топ', 'диффузионная мембрана', 'ветрозащита'],
    applications: ['Стены', 'Кровли', 'Вентилируемые фасады'],
    equivalentAirLayerThicknessM: 0.1,
    conditions: 'Эквивалентная толщина воздуха Sd < 0,1 м; в Rп без дополнительных данных не пересчитывается',
  },
  {
    id: 'tn-technobarrier',
    name: 'ТЕХНОНИКОЛЬ Технобарьер',
    description: 'Битумно-полимерная пароизоляционная мембрана.',
    aliases: ['технобарьер', 'битумная мембрана', 'пароизоляция'],
    applications: ['Плоские кровли'],
    vaporPermeability: 0.0000055,
    surfaceMassKgM2: 4,
    conditions:
      'μ = 0,0000055 мг/(м·ч·Па); Sd = 1500 м; масса 4,0 кг/м². Rп не вычисляется без паспортной толщины',
  },
]

/** What a membrane is for, with the letters that makers use for the purpose. */
type MembranePurpose = {
  /**
   * Lives apart from the product ids: it names a purpose, like 'vapor-b-c', and does not occur in
   * manufacturerMembranes.
   */
  id: string
  /**
   * Carries the type letters in brackets for the reader. They repeat the Latin part of codes in
   * capitals, so a new code usually needs a change here as well.
   */
  name: string
  /**
   * Lower-case letters in Latin and in Cyrillic. Some pairs look the same on screen but are
   * different characters, such as the two entries of 'wind-a', so neither is a duplicate to be
   * removed. The purpose for B and C has "б" as well as "в", the Cyrillic look-alike of B. No code
   * occurs under two purposes, which keeps a lookup by code unambiguous.
   */
  codes: readonly string[]
  /**
   * May also carry advice on the calculation. The reflective purpose counts vapour resistance
   * alone and asks for a foamed base to be entered as a separate insulation layer, or its thermal
   * effect would be missing.
   */
  description: string
  /**
   * Applies to the purpose as a whole; single products keep their own list, which may be narrower.
   * 'isospan-d' names roofs and floors, while its purpose also names walls.
   */
  applications: readonly string[]
  /** Products whose pages describe the purpose. */
  representatives: readonly string[]
  /** Membranes whose names find the purpose. */
  products: readonly string[]
}

/**
 * The two id lists follow different rules. The ids in products all exist in manufacturerMembranes,
 * and none is listed under two purposes. A representative needs no entry there: 'isospan-a' and
 * 'isospan-fb' appear as representatives without one, so a lookup of representatives in that list
 * must expect misses. A membrane may also belong to no purpose, as 'tn-technobarrier' does.
 */
export const membranePurposes: readonly MembranePurpose[] = [
  {
    id: 'wind-a',
    name: 'Ветрозащита, паропроницаемая (тип A)',
    codes: ['a', 'а'],
    description: 'Защита наружного утепления стен от ветра с выходом водяного пара.',
    applications: ['Наружное утепление стен'],
    representatives: ['isospan-a'],
    products: ['tn-alpha-prof-ng'],
  },
  {
    id: 'hydrowind-am-as-aq',
    name: 'Гидроветрозащитная мембрана (типы AM, AS, AQ)',
    codes: ['am', 'as', 'aq', 'ам', 'ас', 'ак'],
    description: 'Паропроницаемая защита от внешней воды и ветра.',
    applications: ['Стены', 'Утеплённые кровли'],
    representatives: ['isospan-am', 'isospan-as', 'isospan-aq-proff'],
    products: [
      'isospan-am',
      'isospan-as',
      'isospan-aq-proff',
      'isospan-aq-150-proff',
      'isospan-as-130',
      'tn-alpha-top',
    ],
  },
  {
    id: 'vapor-b-c',
    name: 'Пароизоляция (типы B, C)',
    codes: ['b', 'c', 'б', 'в', 'с'],
    description: 'Ограничивает поступление водяного пара из помещения в ограждающую конструкцию.',
    applications: ['Стены', 'Кровли', 'Перекрытия'],
    representatives: ['isospan-b', 'isospan-c'],
    products: ['isospan-b', 'isospan-b-fix', 'isospan-c', 'tn-vapor-film'],
  },
  {
    id: 'hydrovapor-d-dm',
    name: 'Паро-гидроизоляция повышенной прочности (типы D, DM)',
    codes: ['d', 'dm', 'д', 'дм'],
    description:
      'Прочная паро-гидроизоляция; применение под холодной кровлей зависит от паспорта конкретного изделия.',
    applications: ['Стены', 'Перекрытия', 'Холодные кровли'],
    representatives: ['isospan-d', 'isospan-dm'],
    products: ['isospan-d', 'isospan-d-fix', 'isospan-dm'],
  },
  {
    id: 'reinforced-rs-rm',
    name: 'Армированная пароизоляция (типы RS, RM)',
    codes: ['rs', 'rm', 'рс', 'рм'],
    description: 'Пароизоляционный материал с армированием для повышения прочности.',
    applications: ['Стены', 'Кровли', 'Перекрытия'],
    representatives: ['isospan-rs', 'isospan-rm'],
    products: ['isospan-rs', 'isospan-rs-fix', 'isospan-rm'],
  },
  {
    id: 'reflective',
    name: 'Отражающая пароизоляция (типы FS, FD, RF, FB, FX)',
    codes: ['fs', 'fd', 'rf', 'fb', 'fx', 'фс', 'фд', 'рф', 'фб', 'фх'],
    description:
      'Пароизоляция с отражающей поверхностью. Здесь учитывается её сопротивление пару. Вспененную теплоизолирующую основу, если она есть, задавайте отдельным слоем утеплителя.',
    applications: ['Стены', 'Кровли', 'Перекрытия'],
    representatives: ['isospan-fs', 'isospan-fd', 'isospan-rf', 'isospan-fb', 'isospan-fx'],
    products: ['isospan-fs', 'isospan-fd', 'isospan-rf', 'isospan-fx', 'tn-master-barrier-4'],
  },
]
