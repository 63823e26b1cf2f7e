/*
 * Sorts materials into library groups and gives them usual thicknesses and search words. Names and
 * categories are first reduced to plain lower-case text, and the patterns are written for that
 * form. Groups and thicknesses come from two ordered tables in which the first matching row wins,
 * so moving a row can change the result for materials that fit several. Search words work the
 * other way: matching rows add up, and some depend on the group found before.
 */
import { foldRussianCase, type ThermalMaterial } from '@marlox/thermal-core'
import type { CatalogueGroup } from './entry.ts'

/** Text as the catalogue compares it: lower case without "ё", letters and digits only, single blanks. */
export function normalizeCatalogueText(text: string): string {
  // Folding has to come first: the character class knows neither capitals nor "ё" and would turn
  // them into blanks. A hyphen becomes a blank too, so "Ветро-влагозащита" ends as "ветро
  // влагозащита", the spelling that the patterns expect.
  return foldRussianCase(text)
    .replace(/[^a-zа-я0-9]+/g, ' ')
    .trim()
}

/**
 * Stands above WATERPROOFING in both tables, since "битум" alone would make such a material a
 * membrane 4 mm thick.
 */
const BITUMINOUS_PERLITE = /перлит.*битум/
const FLOOR_AND_WALL_COVERING = /линолеум|ламинат|паркет|ковролин|обои|пробков.*покрыт/
/**
 * The blanks or text ends around "толь" demand a whole word, so "только" does not match.
 */
const WATERPROOFING =
  /мембран|рубероид|пергамин|гидроизоляц|пароизоляц|ветрозащит|ветро влагозащит|битум|асфальт|(^| )толь( |$)|кровельн.*мастик/
const PLASTER = /штукатур|раствор|шпатлев|шпаклев/
const CONCRETE = /бетон|железобет|туфобет|перлитобет|шунгизитобет/

/**
 * Names the text that a rule reads; the values are the keys of the record from textsOf.
 */
type Text = 'name' | 'whole' | 'category'

/** The first rule that holds gives the group: concrete names turn up in many others. */
const GROUP_RULES: readonly (readonly [Text, RegExp, CatalogueGroup])[] = [
  ['name', BITUMINOUS_PERLITE, 'Прочие утеплители'],
  ['name', /асфальтобетон/, 'Бетон'],
  ['name', FLOOR_AND_WALL_COVERING, 'Отделочные материалы'],
  ['name', WATERPROOFING, 'Мембраны и изоляция'],
  ['whole', /кирпич|керамич|черепиц/, 'Кирпич'],
  [
    'name',
    /газобет|пенобет|газосиликат|полистиролбет|арболит|газозоло|пенозоло|ячеист.*бетон|пазогребнев|стенов.*блок/,
    'Блоки',
  ],
  ['whole', PLASTER, 'Растворы и штукатурки'],
  ['name', /фанер|(^| )(дсп|двп|osb|осп)( |$)|древесно ?струж|древесно ?волок/, 'OSB / Фанера / ДСП / ДВП'],
  ['name', /гипсокарт|гипсоволок|гкл|гвл|гипсов.*плит|гипсов.*лист/, 'ГКЛ / ГВЛ'],
  ['name', /шифер|цсп|цементно ?струж|фиброцемент|хризотилцемент|асбестоцемент|аквапанел/, 'Шифер / ЦСП'],
  ['whole', /древесин|сосна|ель |дуб /, 'Древесина'],
  ['category', /засып/, 'Насыпные утеплители'],
  ['name', /стекловат|стеклян.*волок/, 'Стекловата'],
  ['name', /минераловат|минеральн.*ват|каменн.*ват|rockwool|техноблок/, 'Каменная вата'],
  ['name', /экструзи|xps/, 'Экструзия (XPS)'],
  ['name', /пенополистирол|(?<![a-z0-9])eps(?![a-z0-9])/, 'Пенопласт (EPS)'],
  ['name', /пенополиизоцианурат|пеноизоцианурат|pir/, 'PIR'],
  ['whole', CONCRETE, 'Бетон'],
  ['whole', /теплоизоляц|утепл|пеностек/, 'Прочие утеплители'],
  ['whole', /металл|стекло|оргстекло|полиметилметакрилат/, 'Металлы и стекло'],
]

/**
 * The category on its own is merely lower-cased, so its punctuation and "ё" remain. The patterns
 * for name and whole can count on normalized text, those for category cannot.
 */
function textsOf({ name, category }: ThermalMaterial): Record<Text, string> {
  return {
    name: normalizeCatalogueText(name),
    whole: normalizeCatalogueText(`${name} ${category}`),
    category: category.toLowerCase(),
  }
}

export function libraryGroup(material: ThermalMaterial): CatalogueGroup {
  // The id decides before any text is read. Otherwise a name with "керамич" would meet the brick
  // rule, which stands above the block rule.
  if (/^(porous-ceramic|sawdust-concrete)-/.test(material.id)) return 'Блоки'
  const texts = textsOf(material)
  // Element 2 of the row is the group. A name with "газобетон" fits both the block rule and
  // CONCRETE, and the block rule wins because it stands higher.
  return GROUP_RULES.find(([text, pattern]) => pattern.test(texts[text]))?.[2] ?? 'Отделочные материалы'
}

/**
 * These lists bypass the rules below. Their order matters, as the first number is the default:
 * 12.5 leads 9.5 on purpose of that, not by size.
 */
const THICKNESSES_BY_ID: Readonly<Record<string, readonly number[]>> = {
  'sp50-m-054': [12.5, 9.5, 15],
  'cement-particle-board-1350': [8, 10, 12, 16, 20, 24],
  'fiber-cement-board-tectiva': [8, 10],
  'laminated-birch-plywood-680': [12, 15, 18, 21, 24, 30, 35],
}

/**
 * The rows differ from GROUP_RULES in order and in the text they read, so a material's group does
 * not settle its thickness. "Перлитобетон" fits CONCRETE and also the "перлит" of the last row;
 * CONCRETE comes first and gives [100, 160, 200, 250].
 */
const THICKNESS_RULES: readonly (readonly [Text, RegExp, readonly number[]])[] = [
  ['name', BITUMINOUS_PERLITE, [50, 100, 150, 200]],
  ['name', /асфальтобетон/, [40, 50, 80]],
  ['name', FLOOR_AND_WALL_COVERING, [2, 3, 5, 8]],
  ['name', WATERPROOFING, [4]],
  ['whole', /кирпич|керамич|черепиц/, [65, 120, 250, 380]],
  ['whole', /газобет|пенобет|газосиликат|полистиролбет|арболит|стенов.*блок| блок/, [100, 200, 300, 400]],
  ['whole', PLASTER, [5, 10, 15, 20]],
  ['whole', /древес|сосна|ель |дуб |фанер|дсп|osb|древесноструж|древесноволок/, [20, 50, 100, 150]],
  ['whole', CONCRETE, [100, 160, 200, 250]],
  [
    'whole',
    /теплоизоляц|утепл|вата|пенополистирол|пенополиуретан|пеноизоцианурат|пеностек|перлит|вермикулит|засып|гравий|щебень/,
    [50, 100, 150, 200],
  ],
]

/** Usual thicknesses, mm; a placed layer takes the first. */
export function recommendedThicknesses(material: ThermalMaterial): readonly number[] {
  const own = THICKNESSES_BY_ID[material.id]
  if (own) return own
  const texts = textsOf(material)
  return THICKNESS_RULES.find(([text, pattern]) => pattern.test(texts[text]))?.[2] ?? [8, 10, 12, 20]
}

/** Words that people search a material by besides its name. */
export function searchAliases(material: ThermalMaterial, group: CatalogueGroup): string[] {
  const { whole } = textsOf(material)
  // Rows are independent, so one material may collect words from several. The group passed in
  // should be the result of libraryGroup for the same material, or the words will contradict the
  // entry.
  const words: readonly (readonly [boolean, readonly string[]])[] = [
    [
      material.id === 'lightweight-insulating-plaster',
      ['лёгкая штукатурка', 'лёгкие штукатурки', 'тёплая штукатурка'],
    ],
    [/кирпич|керамич/.test(whole), ['кирпич', 'кир', 'кладка']],
    [/газобет|пенобет|газосиликат|полистиролбет|арболит/.test(whole), ['блок', 'блоки', 'газоблок']],
    [group === 'Каменная вата' || group === 'Стекловата', ['минвата', 'вата', 'минеральная вата']],
    [group === 'Каменная вата', ['базальтовая вата']],
    [group === 'Пенопласт (EPS)', ['eps', 'пенопласт', 'ппс']],
    [group === 'Экструзия (XPS)', ['xps', 'эппс', 'пеноплекс', 'экструдированный пенополистирол']],
    [group === 'PIR', ['pir', 'пир']],
    [group === 'OSB / Фанера / ДСП / ДВП', ['листовые материалы', 'деревянные плиты']],
    [whole.includes('osb'), ['осп']],
    [group === 'ГКЛ / ГВЛ', ['гипсокартон', 'гкл', 'листовые материалы']],
    [group === 'Шифер / ЦСП', ['шифер', 'листовые материалы']],
    [whole.includes('штукатур'), ['штукатурка', 'отделка']],
    [group === 'Мембраны и изоляция', ['мембрана', 'пленка', 'изоляция', 'пароизоляция', 'гидроизоляция']],
    [group === 'Отделочные материалы', ['отделка', 'покрытие']],
    [whole.includes('железобет'), ['жб', 'ж/б']],
    [whole.includes('раствор цементно песчан'), ['стяжка']],
  ]
  const found = words.filter(([applies]) => applies).flatMap(([, aliases]) => aliases)
  // The Set keeps the first occurrence, so category and group stay in front and a category equal
  // to the group appears once. The comparison is case-sensitive: "PIR" and "pir" both remain.
  return [...new Set([material.category, group, ...found])]
}
