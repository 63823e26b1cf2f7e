/*
 * Holds generic membranes that can be used in a calculation without choosing a product, each with
 * one nominal vapour resistance and the sources behind it. Product types are grouped by equal
 * resistance, and small helpers turn their codes into source references. The order of those
 * references matters: the catalogue entry built from a group cites the first one for the
 * resistance. The conversion source is kept apart because the entry builder appends it after the
 * group's own sources.
 */
import type { SourceReference } from './entry.ts'
import { linkTo } from './links.ts'

/** Membranes of one purpose and one vapour resistance, to start from without a product. */
type GenericMembraneType = {
  /**
   * Part of the entry and material ids, and templates find a generic membrane by that material id.
   * Renaming one therefore breaks the lookups that use the old id.
   */
  id: string
  name: string
  family: string
  /** Letters of the product types that it stands for. */
  types: readonly string[]
  /** m²·h·Pa/mg */
  resistance: number
  /**
   * Shown in three places: after the description, as the resistance note of the membrane, and at
   * the start of the material's source text. It has to read as complete sentences in each.
   */
  note: string
  description: string
  applications: readonly string[]
  /**
   * Must not be empty, since the entry builder reads the first element without a check and names
   * it as the source of the resistance.
   */
  sources: readonly SourceReference[]
}

/** Source of a product type, by its code with hyphens. */
function membraneTypeSource(type: string, conditions: string): SourceReference {
  // The lower-cased code completes the link key, so 'AQ-150-proff' gives a key ending in
  // 'aq-150-proff', while the label keeps the capitals. The codes shown in a group's list of types
  // have spaces instead and would make a different key.
  return {
    label: `Изоспан ${type} · характеристики производителя`,
    ...linkTo(`isospan-${type.toLowerCase()}`),
    date: 'Проверено 08.09.2026',
    kind: 'manufacturer',
    conditions,
  }
}

/**
 * Cited for the equivalent air layer, which is derived from the resistance and not measured. By
 * the stated factor, Rп = 12 gives Sd = 0.72 × 12 = 8.64 m, and Rп = 0.05 gives 0.036 m.
 */
export const MEMBRANE_CONVERSION_SOURCE: SourceReference = {
  label: 'BBA 14/5155 · таблица 3',
  ...linkTo('membrane-conversion'),
  kind: 'calculated',
  conditions:
    'Приближённый пересчёт при 23 °C: Sd = 0,72 × Rп. Это расчётное Sd, а не отдельное паспортное измерение.',
}

/**
 * Comes first in the AM group, so the starting value of 0.05 is attributed to these tests. The
 * product pages that follow it there support the purpose and the vapour flux, not the resistance.
 */
const ALBUM_SOURCE: SourceReference = {
  label: 'Гекса · альбом технических решений М 24.06/2011, таблица 2.1',
  ...linkTo('isospan-album'),
  date: '2011 · архив',
  kind: 'manufacturer',
  conditions:
    'Таблица испытаний производителя: Rп = 0,05 м²·ч·Па/мг для A, AS и AM. Используется как стартовое значение обобщённого типа AM; не является паспортным Rп современных AQ.',
}

/**
 * The source gives only an upper limit, Rп ≤ 0.05, and the calculation takes the limit itself. It
 * precedes the product page in the type A group, which makes it the source cited for the value.
 */
const CONSULTANT_SOURCE: SourceReference = {
  label: 'Гекса · сопротивление паропроницанию Изоспан A',
  ...linkTo('isospan-a-resistance'),
  date: '04.07.2016',
  kind: 'manufacturer',
  conditions:
    'Ответ консультанта производителя: Rп ≤ 0,05 м²·ч·Па/мг при 23 °C и 50 % относительной влажности. В расчёте используется верхняя граница 0,05.',
}

/**
 * Keeps the order of the codes, so the first code decides which page is cited for the resistance:
 * B for 12, RS for 18 and DM for 37.
 */
function typeSources(types: readonly string[], conditions: string): SourceReference[] {
  return types.map(type => membraneTypeSource(type, conditions))
}

/**
 * Shared by the three vapour barrier groups, whose resistances are nominal. Tolerances do not
 * enter the calculation.
 */
const RESISTANCE_NOTE =
  'Rп при 20 °C и относительной влажности 50 %, ГОСТ 25898-2020. Для расчёта принято номинальное значение; допуски приведены в паспорте.'

/**
 * One array serves all three vapour barrier groups, so an edit here changes each of them.
 */
const VAPOR_BARRIER_APPLICATIONS = ['Стены', 'Кровли', 'Перекрытия — по назначению конкретного изделия']

/**
 * Membership follows the resistance, not the use or the letters. D belongs with B at 12 while DM
 * is at 37, and the reflective FX, FS and FD fall into three different groups. A type whose
 * nominal value differs needs another group, because a group has a single number for all its
 * types.
 */
export const genericMembraneTypes: readonly GenericMembraneType[] = [
  {
    id: 'wind-a-rp005',
    name: 'Паропроницаемая ветрозащита типа A',
    family: 'Паропроницаемая ветрозащита',
    types: ['A'],
    resistance: 0.05,
    note: 'Стартовое Rп = 0,05; у представителя указано не более 0,05.',
    description:
      'Для защиты наружного утепления стен от ветра с выходом водяного пара. Тип A не заменяет подкровельную гидроветрозащитную мембрану.',
    applications: ['Наружное утепление стен'],
    sources: [
      CONSULTANT_SOURCE,
      membraneTypeSource('A', 'Назначение и водоупорность проверяются отдельно от сопротивления пару.'),
    ],
  },
  {
    id: 'hydrowind-am-rp005',
    name: 'Паропроницаемая гидроветрозащита типа AM',
    family: 'Паропроницаемая гидроветрозащита',
    types: ['AM', 'AS', 'AS 130', 'AQ 150 proff', 'AQ proff'],
    resistance: 0.05,
    note: 'Стартовое Rп ≈ 0,05 по архивным испытаниям AM/AS; для своей мембраны можно уточнить Rп или Sd.',
    description:
      'Защищает от наружной воды и ветра, пропускает пар в вентилируемый зазор. AM, AS и AQ объединены по назначению. В современных карточках этих изделий указан одинаковый поток пара 450 ± 100 г/(м²·сут), но он не подменяется сопротивлением Rп и автоматически не пересчитывается.',
    applications: ['Стены', 'Утеплённые скатные кровли', 'Перекрытия'],
    sources: [
      ALBUM_SOURCE,
      ...typeSources(
        ['AM', 'AS', 'AS-130', 'AQ-150-proff', 'AQ-proff'],
        'Гидроветрозащитная паропроницаемая мембрана; поток пара 450 ± 100 г/(м²·сут) при 20 °C и 50 %, ГОСТ 25898-2020. Источник назначения и потока, не прямого Rп.',
      ),
    ],
  },
  {
    id: 'vapor-b-rp12',
    name: 'Пароизоляция типа B',
    family: 'Паро-гидроизоляция',
    types: ['B', 'B fix', 'C', 'D', 'D fix', 'FX'],
    resistance: 12,
    note: 'Rп = 12 у B, C, D и FX; исполнения fix имеют то же номинальное сопротивление.',
    description:
      'Ограничивает поступление водяного пара. Типы объединены только для расчёта сопротивления пару: D отличается прочностью и применением, FX — отражающей поверхностью и вспененной основой. Теплоизоляцию основы FX следует задавать отдельным слоем.',
    applications: VAPOR_BARRIER_APPLICATIONS,
    sources: typeSources(['B', 'B-fix', 'C', 'D', 'D-fix', 'FX'], RESISTANCE_NOTE),
  },
  {
    id: 'vapor-rs-rp18',
    name: 'Пароизоляция типа RS',
    family: 'Паро-гидроизоляция',
    types: ['RS', 'RS fix', 'RM', 'FS', 'FB'],
    resistance: 18,
    note: 'Rп = 18 у RS, RM, FS и FB; RS fix имеет то же номинальное сопротивление.',
    description:
      'Группа с одинаковым номинальным сопротивлением пару. RS/RM — армированные, FS/FB — отражающие. Для парной предназначен тип FB; совпадение Rп не делает остальные типы пригодными для высокой температуры.',
    applications: VAPOR_BARRIER_APPLICATIONS,
    sources: typeSources(['RS', 'RS-fix', 'RM', 'FS', 'FB'], RESISTANCE_NOTE),
  },
  {
    id: 'vapor-dm-rp37',
    name: 'Пароизоляция типа DM',
    family: 'Паро-гидроизоляция',
    types: ['DM', 'FD', 'RF'],
    resistance: 37,
    note: 'Rп = 37 у DM, FD и RF. Тип D относится к группе B с Rп = 12.',
    description:
      'Группа с повышенным сопротивлением пару. DM имеет антиконденсатную поверхность, FD/RF — отражающую. Прочность, температурные ограничения и применение проверяются по конкретному изделию.',
    applications: VAPOR_BARRIER_APPLICATIONS,
    sources: typeSources(['DM', 'FD', 'RF'], RESISTANCE_NOTE),
  },
]
