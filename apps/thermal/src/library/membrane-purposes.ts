/** What a membrane is for, with the letters that makers use for the purpose. */
type MembranePurpose = {
  /**
   * Becomes the tail of the entry id 'membrane:generic-…' and of the material id
   * 'membrane-generic-…'. The generic membrane types fill the same two patterns, so an id must be
   * unique across both tables: 'wind-a' here stands beside 'wind-a-rp005' there.
   */
  id: string
  name: string
  /**
   * Added to the search aliases as they stand. Latin and Cyrillic spellings are listed separately
   * because letters that look alike, such as the two in 'wind-a', are different characters and
   * would not match each other.
   */
  codes: readonly string[]
  /**
   * A general sentence about letter codes is appended after a space, so the text has to end with
   * its own full stop.
   */
  description: string
  applications: readonly string[]
  /** Products whose pages describe the purpose. */
  representatives: readonly string[]
  /** Membranes whose names find the purpose. */
  products: readonly string[]
}

/**
 * The table carries no vapour figures, so entries made from it get the quality 'without-moisture'
 * and an empty set of property sources. The two id lists work differently: each representative
 * becomes a cited source, while a product id only lends its name and aliases to the search, and
 * one that matches no manufacturer membrane adds nothing.
 */
export const MEMBRANE_PURPOSES: readonly MembranePurpose[] = [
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
