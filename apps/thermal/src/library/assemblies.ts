/*
 * Declares the list of ready-made constructions that the catalogue offers, each built once when
 * the module loads. The layer builders turn catalogue material ids and millimetres into template
 * layers, and assemblyEntry wraps them with search words, uses and sources, and derives the
 * offered thicknesses and the moisture quality. Layer order carries meaning: layers run from
 * inside to outside, and those beyond a ventilated gap do not count towards that quality. Masonry
 * states its joint share directly, such as 0.2 for brick and 0.03 for thin joints, while frames
 * get theirs from stud width and step. Entries that name no sources receive SP50_SOURCE.
 */
import { assemblyEntry, solidTemplateLayer, steelSheetLayer, templateLayer } from './assembly-entry.ts'
import type { CatalogueEntry, SourceReference, TemplateLayer } from './entry.ts'
import { linkTo } from './links.ts'
import { genericMembraneEntries } from './membranes.ts'
import { SP50_SOURCE, SP345_SOURCE } from './sources.ts'

/**
 * Cited by the five steel-faced panels, and placed first in their lists because assemblyEntry ties
 * the composition to source index 0. The second source follows the core: SP50_SOURCE for wool and
 * polyurethane, SP345_SOURCE for PIR. Keep that order when adding a panel. The fields written
 * after the linkTo spread win over equal keys from it, whereas the label before it would lose. In
 * these panels the 0.5 mm sheets are left out of the offered thicknesses, so a 100 mm core gives
 * just [100].
 */
const PANEL_CATALOGUE: SourceReference = {
  label: 'МЕТАЛЛ ПРОФИЛЬ · технический каталог трёхслойных сэндвич-панелей',
  ...linkTo('sandwich-panel-catalogue'),
  date: '22.07.2025',
  kind: 'manufacturer',
  conditions: 'Состав панели и эксплуатационные характеристики сердцевины',
}

/**
 * Cited first by the one complete wall system at the end of the list, so its composition rests on
 * this source and SP50_SOURCE comes second. That wall has its steel-stud frame on the inner side
 * of the ventilated gap, so the frame's materials decide whether moisture can be calculated, while
 * the 12.5 mm board beyond the gap is not asked. Its layers of 12.5, 150, 40 and 12.5 mm give the
 * offered thicknesses [12.5, 150, 40].
 */
const WALL_SYSTEM: SourceReference = {
  label: 'КНАУФ АКВАПАНЕЛЬ · наружная стена',
  ...linkTo('aquapanel-outer-wall'),
  date: 'дата доступа 07.09.2026',
  kind: 'manufacturer',
  conditions: 'Состав комплектной каркасно-обшивной системы',
}

/**
 * A source of kind "user" with no link, because the composition was given by word and not taken
 * from a document. The conditions text spells out the layers of the timber-frame-wool entry, and
 * nothing ties the two together: a change to the 25, 150 or 12 mm there has to be repeated here
 * and in that entry's description. The vapour barrier adds a fourth layer of 0 mm, which is
 * dropped from the offered thicknesses, leaving [25, 150, 12].
 */
const TIMBER_FRAME_NOTE: SourceReference = {
  label: 'Состав каркасной стены · указание пользователя',
  date: '09.10.2026',
  kind: 'user',
  conditions:
    'ГКЛ 25 мм → пароизоляция типа B → минеральная вата 40 кг/м³ в каркасе из сосны поперёк волокон 150 мм → OSB 12 мм.',
}

/**
 * The lookup runs while the module loads, and the exclamation mark is gone at run time. If this id
 * is renamed in the membrane list, reading the name just below throws, and every module importing
 * these templates fails to load with it. Taking the entry from that list, not copying its data,
 * keeps the name, material and vapour resistance here in step with the membrane the user can pick
 * alone. Its sources are also appended to those of the timber-frame-wool entry.
 */
const vaporBarrier = genericMembraneEntries.find(entry => entry.id === 'membrane:generic-vapor-b-rp12')!

/**
 * The film counts as 0 mm thick, so it adds nothing to the build-up and acts only through its
 * fixed vapour resistance, 12 for this membrane. That fixed value also lets the layer pass the
 * moisture check without a look at the permeability of its material. The entry found above must
 * have both a material and a membrane part, or this object cannot be built and loading stops here.
 */
const VAPOR_BARRIER_LAYER: TemplateLayer = {
  name: vaporBarrier.name,
  kind: 'membrane',
  thicknessMm: 0,
  materialId: vaporBarrier.material!.id,
  fixedVaporResistance: vaporBarrier.membrane!.fixedVaporResistance,
}

/**
 * One object shared by three constructions, so whoever places a template must copy the layer
 * before changing it, or the other two would change as well. It has no material and a thermal
 * resistance fixed at 0, so it adds none of its own. It also marks where the moisture check ends:
 * in ventilated-aerated the gap has index 2, so the aerated concrete and the wool are checked and
 * the cladding at index 3 is not. Without a material the gap itself would fail that check, which
 * is why the check stops before it.
 */
const VENTILATED_GAP_LAYER: TemplateLayer = {
  name: 'Вентилируемый зазор',
  kind: 'ventilated-gap',
  thicknessMm: 40,
  fixedThermalResistance: 0,
}

/** Ready-made constructions, from the inside out. */
export const assemblyTemplates: readonly CatalogueEntry[] = [
  assemblyEntry(
    'timber-frame-wool',
    'Каркасная стена с минеральной ватой',
    'Каркасные стены',
    'Изнутри наружу: гипсокартон 25 мм, пароизоляция типа B, минеральная вата в сосновом каркасе 150 мм, OSB 12 мм. Состав и доля стоек настраиваются.',
    [
      solidTemplateLayer('Внутренняя обшивка', 'sp50-m-054', 25),
      VAPOR_BARRIER_LAYER,
      templateLayer('Каркас с минеральной ватой', 'mineral-wool-40', 'wood-pine', 150, 'frame'),
      solidTemplateLayer('Наружная обшивка OSB', 'osb', 12),
    ],
    ['каркас', 'стойки', 'деревянный каркас', 'минвата'],
    ['Наружные стены'],
    [TIMBER_FRAME_NOTE, SP50_SOURCE, ...vaporBarrier.sources],
  ),
  assemblyEntry(
    'metal-frame-wool',
    'Каркасная стена на ЛСТК профиле',
    'Каркасные стены',
    'Минеральная вата между стальными стойками ЛСТК; ширина стойки по умолчанию 1 мм, геометрия редактируется в мастере. Сталь не пропускает пар, поэтому влажностный режим не рассчитывается.',
    [templateLayer('Каркас на ЛСТК профиле', 'mineral-wool-40', 'sp50-m-245', 150, 'frame')],
    ['каркас', 'металлокаркас', 'термопрофиль', 'лстк', 'стальной профиль'],
    ['Наружные стены'],
  ),
  assemblyEntry(
    'cross-frame-wool',
    'Стена с перекрёстным утеплением',
    'Каркасные стены',
    'Перекрёстный деревянный каркас с минеральной ватой.',
    [templateLayer('Перекрёстный каркас', 'mineral-wool-40', 'wood-pine', 200, 'cross-frame')],
    ['перекрестный каркас', 'перекрёстное утепление', 'каркас'],
    ['Наружные стены'],
  ),
  assemblyEntry(
    'brick-masonry',
    'Кирпичная кладка на цементном растворе',
    'Кирпич',
    'Кирпич и раствор считаются параллельными участками кладки.',
    [templateLayer('Кирпичная кладка', 'brick-solid', 'cement-mortar', 250, 'masonry', 0.2)],
    ['кирпич', 'кир', 'кладка', 'раствор'],
    ['Наружные стены'],
  ),
  assemblyEntry(
    'silicate-masonry',
    'Силикатная кладка на цементном растворе',
    'Кирпич',
    'Силикатный кирпич и раствор с настраиваемой долей швов.',
    [templateLayer('Силикатная кладка', 'sp50-m-200', 'cement-mortar', 250, 'masonry', 0.2)],
    ['кирпич', 'блок', 'кладка', 'силикатный'],
    ['Наружные стены'],
  ),
  assemblyEntry(
    'aerated-masonry',
    'Газобетонная кладка на клеевом шве',
    'Блоки',
    'Газобетонный блок с настраиваемой долей швов.',
    [templateLayer('Газобетонная кладка', 'aerated-d500', 'cement-mortar', 300, 'masonry', 0.03)],
    ['газоблок', 'блок', 'газобетон', 'кладка'],
    ['Наружные стены'],
  ),
  assemblyEntry(
    'sip-eps',
    'SIP-панель с пенополистиролом',
    'Сэндвич-панели и SIP',
    'Две плиты OSB и сердцевина из ППС.',
    [
      solidTemplateLayer('OSB внутренняя', 'osb', 12),
      solidTemplateLayer('Сердцевина ППС', 'eps-20', 150),
      solidTemplateLayer('OSB наружная', 'osb', 12),
    ],
    ['sip', 'сип', 'сэндвич', 'osb', 'пенопласт'],
    ['Стены', 'Кровли'],
  ),
  assemblyEntry(
    'sip-xps',
    'SIP-панель с XPS',
    'Сэндвич-панели и SIP',
    'Две плиты OSB и сердцевина из XPS.',
    [
      solidTemplateLayer('OSB внутренняя', 'osb', 12),
      solidTemplateLayer('Сердцевина XPS', 'xps-30', 150),
      solidTemplateLayer('OSB наружная', 'osb', 12),
    ],
    ['sip', 'сип', 'сэндвич', 'xps'],
    ['Стены', 'Кровли'],
  ),
  assemblyEntry(
    'sip-pir',
    'SIP-панель с PIR',
    'Сэндвич-панели и SIP',
    'Две плиты OSB и сердцевина PIR.',
    [
      solidTemplateLayer('OSB внутренняя', 'osb', 12),
      solidTemplateLayer('Сердцевина PIR', 'sp50-m-012', 150),
      solidTemplateLayer('OSB наружная', 'osb', 12),
    ],
    ['sip', 'сип', 'сэндвич', 'pir'],
    ['Стены', 'Кровли'],
  ),
  assemblyEntry(
    'steel-wool-wall',
    'Стеновая сэндвич-панель с минеральной ватой',
    'Сэндвич-панели и SIP',
    'Стальные обшивки и минераловатная сердцевина.',
    [
      steelSheetLayer('Стальная обшивка внутренняя'),
      solidTemplateLayer('Сердцевина из минеральной ваты', 'mineral-wool-80', 100),
      steelSheetLayer('Стальная обшивка наружная'),
    ],
    ['сэндвич', 'панель', 'минвата', 'металл'],
    ['Стены'],
    [PANEL_CATALOGUE, SP50_SOURCE],
  ),
  assemblyEntry(
    'steel-pir-wall',
    'Стеновая сэндвич-панель с PIR',
    'Сэндвич-панели и SIP',
    'Стальные обшивки и PIR-сердцевина.',
    [
      steelSheetLayer('Стальная обшивка внутренняя'),
      solidTemplateLayer('Сердцевина PIR', 'sp50-m-012', 100),
      steelSheetLayer('Стальная обшивка наружная'),
    ],
    ['сэндвич', 'панель', 'pir', 'металл'],
    ['Стены'],
    [PANEL_CATALOGUE, SP345_SOURCE],
  ),
  assemblyEntry(
    'steel-pur-wall',
    'Стеновая сэндвич-панель с ППУ',
    'Сэндвич-панели и SIP',
    'Стальные обшивки и пенополиуретановая сердцевина.',
    [
      steelSheetLayer('Стальная обшивка внутренняя'),
      solidTemplateLayer('Сердцевина ППУ', 'sp50-m-010', 100),
      steelSheetLayer('Стальная обшивка наружная'),
    ],
    ['сэндвич', 'панель', 'ппу', 'pur'],
    ['Стены'],
    [PANEL_CATALOGUE, SP50_SOURCE],
  ),
  assemblyEntry(
    'steel-wool-roof',
    'Кровельная сэндвич-панель с минеральной ватой',
    'Сэндвич-панели и SIP',
    'Кровельная панель со стальными обшивками и минеральной ватой.',
    [
      steelSheetLayer('Стальная обшивка внутренняя'),
      solidTemplateLayer('Сердцевина из минеральной ваты', 'mineral-wool-80', 150),
      steelSheetLayer('Стальная обшивка наружная'),
    ],
    ['сэндвич', 'кровельная панель', 'минвата'],
    ['Кровли'],
    [PANEL_CATALOGUE, SP50_SOURCE],
  ),
  assemblyEntry(
    'steel-pir-roof',
    'Кровельная сэндвич-панель с PIR',
    'Сэндвич-панели и SIP',
    'Кровельная панель со стальными обшивками и PIR.',
    [
      steelSheetLayer('Стальная обшивка внутренняя'),
      solidTemplateLayer('Сердцевина PIR', 'sp50-m-012', 150),
      steelSheetLayer('Стальная обшивка наружная'),
    ],
    ['сэндвич', 'кровельная панель', 'pir'],
    ['Кровли'],
    [PANEL_CATALOGUE, SP345_SOURCE],
  ),
  assemblyEntry(
    'aerated-wool-facade',
    'Газобетонная стена с минеральной ватой',
    'Блоки',
    'Штукатурка, газобетон, наружная минеральная вата и фасадная отделка.',
    [
      solidTemplateLayer('Внутренняя штукатурка', 'gypsum-plaster', 15),
      solidTemplateLayer('Газобетон', 'aerated-d500', 300),
      solidTemplateLayer('Минеральная вата', 'mineral-wool-80', 100),
      solidTemplateLayer('Наружная штукатурка', 'cement-plaster', 10),
    ],
    ['газоблок', 'блок', 'мокрый фасад', 'минвата'],
    ['Наружные стены'],
  ),
  assemblyEntry(
    'brick-wool-facing',
    'Кирпичная стена с утеплением и облицовкой',
    'Кирпич',
    'Несущая кладка, минераловатный слой и облицовочный кирпич.',
    [
      solidTemplateLayer('Несущая кирпичная кладка', 'brick-solid', 250),
      solidTemplateLayer('Минеральная вата', 'mineral-wool-80', 100),
      solidTemplateLayer('Облицовочная кладка', 'brick-hollow', 120),
    ],
    ['кирпич', 'кир', 'лицевая кладка', 'минвата'],
    ['Наружные стены'],
  ),
  assemblyEntry(
    'ventilated-aerated',
    'Газобетонная стена с вентфасадом',
    'Блоки',
    'Газобетон, минеральная вата, вентилируемый зазор и наружная плита.',
    [
      solidTemplateLayer('Газобетон', 'aerated-d500', 300),
      solidTemplateLayer('Минеральная вата', 'mineral-wool-80', 100),
      VENTILATED_GAP_LAYER,
      solidTemplateLayer('Наружная облицовка', 'sp50-m-233', 10),
    ],
    ['вентфасад', 'фасад', 'газоблок', 'минвата'],
    ['Наружные стены'],
  ),
  assemblyEntry(
    'basement-xps',
    'Стена подвала с наружным XPS',
    'Бетон',
    'Железобетонная стена, наружная теплоизоляция XPS и защитный слой.',
    [
      solidTemplateLayer('Железобетон', 'reinforced-concrete', 200),
      solidTemplateLayer('XPS', 'xps-30', 100),
      solidTemplateLayer('Защитный раствор', 'cement-mortar', 10),
    ],
    ['подвал', 'цоколь', 'фундамент', 'xps'],
    ['Подземные стены'],
  ),
  assemblyEntry(
    'flat-roof-pir',
    'Плоская кровля по железобетону с PIR',
    'Кровли',
    'Железобетонное основание, PIR и кровельный гидроизоляционный слой.',
    [
      solidTemplateLayer('Железобетон', 'reinforced-concrete', 200),
      solidTemplateLayer('PIR', 'sp50-m-016', 150),
      solidTemplateLayer('Кровельный слой', 'sp50-m-239', 5, {
        kind: 'membrane',
        surfaceMassKgM2: 4,
        fixedVaporResistance: 100,
      }),
    ],
    ['плоская кровля', 'крыша', 'pir'],
    ['Кровли'],
  ),
  assemblyEntry(
    'attic-wool',
    'Чердачное перекрытие с минеральной ватой',
    'Кровли',
    'Железобетонное перекрытие, теплоизоляция и защитная стяжка.',
    [
      solidTemplateLayer('Железобетон', 'reinforced-concrete', 180),
      solidTemplateLayer('Минеральная вата', 'mineral-wool-80', 200),
      solidTemplateLayer('Цементная стяжка', 'cement-mortar', 30),
    ],
    ['чердак', 'перекрытие', 'минвата'],
    ['Чердачные перекрытия'],
  ),
  assemblyEntry(
    'timber-ventilated',
    'Деревянная каркасная стена с вентзазором',
    'Каркасные стены',
    'Каркас с утеплителем, наружная плита и вентилируемый зазор.',
    [
      solidTemplateLayer('Внутренняя обшивка', 'sp50-m-054', 12.5),
      templateLayer('Деревянный каркас', 'mineral-wool-40', 'wood-pine', 150, 'frame'),
      solidTemplateLayer('Наружная плита OSB', 'osb', 12),
      VENTILATED_GAP_LAYER,
    ],
    ['каркас', 'вентзазор', 'деревянная стена'],
    ['Наружные стены'],
  ),
  assemblyEntry(
    'knauf-aquapanel',
    'КНАУФ АКВАПАНЕЛЬ · наружная стена',
    'Каркасные стены',
    'Каркасно-обшивная наружная стена с утеплителем и вентилируемым зазором. Сталь не пропускает пар, поэтому влажностный режим не рассчитывается.',
    [
      solidTemplateLayer('Внутренняя обшивка', 'sp50-m-054', 12.5),
      templateLayer('Стальной каркас с утеплителем', 'mineral-wool-40', 'sp50-m-245', 150, 'frame'),
      VENTILATED_GAP_LAYER,
      solidTemplateLayer('АКВАПАНЕЛЬ Наружная', 'sp50-m-233', 12.5),
    ],
    ['кнауф', 'аквапанель', 'каркас', 'фасад'],
    ['Наружные стены'],
    [WALL_SYSTEM, SP50_SOURCE],
  ),
  assemblyEntry(
    'warm-wall-eps',
    'Штукатурный фасад с ППС',
    'Блоки',
    'Основание, фасадный пенополистирол и армированный штукатурный слой.',
    [
      solidTemplateLayer('Основание из газобетона', 'aerated-d500', 300),
      solidTemplateLayer('Фасадный ППС', 'sp50-m-006', 100),
      solidTemplateLayer('Армированный штукатурный слой', 'cement-plaster', 10),
    ],
    ['теплая стена', 'мокрый фасад', 'пенопласт', 'ппс'],
    ['Наружные стены'],
  ),
]
