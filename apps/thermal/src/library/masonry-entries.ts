import {
  brickMasonryTemplates,
  findCatalogueMaterial,
  type MasonryTemplate,
  masonryTemplates,
} from '@marlox/thermal-core'
import { assemblyEntry } from './assembly-entry.ts'
import type { CatalogueEntry, SourceReference, TemplateLayer } from './entry.ts'
import { linkTo } from './links.ts'
import {
  brickTemplateSources,
  porousCeramicSources,
  SP50_SOURCE,
  STANDARD_SOURCES,
  sawdustConcreteSources,
} from './sources.ts'

function masonryLayer({ name, thicknessMm, materialId, geometry }: MasonryTemplate): TemplateLayer {
  return {
    name,
    kind: 'masonry',
    thicknessMm,
    materialId,
    secondaryMaterialId: 'cement-mortar',
    execution: { ...geometry },
  }
}

type Family = { text: string; aliases: readonly string[]; sources: (materialId: string) => SourceReference[] }

const FAMILIES: Readonly<Record<string, Family>> = {
  autoclaved: {
    text: 'Газобетон — ячеистый бетон автоклавного твердения; характеристики соответствующей плотности из СП.',
    aliases: ['газобетон', 'газоблок', 'автоклавный'],
    sources: () => [SP50_SOURCE],
  },
  polystyrene: {
    text: 'Характеристики соответствующей плотности из СП; тип бетона по ГОСТ 33929-2016.',
    aliases: ['полистиролбетон'],
    sources: () => [SP50_SOURCE, STANDARD_SOURCES['gost-33929']],
  },
  ceramic: {
    text: 'Плотность керамического блока 900 кг/м³ и размер 250 × 219 мм по указанию пользователя; λ блока приближённо восстановлена из испытаний кладки Porotherm. Изменение швов учитывается в модели параллельных участков.',
    aliases: ['поризованная керамика', 'porotherm', 'поротерм'],
    sources: materialId => porousCeramicSources(materialId)!,
  },
  'expanded-clay': {
    text: 'Керамзитобетон на керамзитовом песке: характеристики материала без раствора из СП 50.13330.2024, приложение М, таблица М.1. Швы учитываются отдельно; размеры и толщина редактируются.',
    aliases: ['керамзит', 'керамзитобетон', 'керамзитоблок'],
    sources: materialId => [
      SP50_SOURCE,
      {
        label: 'Керамзитобетон на керамзитовом песке · таблица М.1',
        ...linkTo('sp-50'),
        date: '2024',
        kind: 'normative',
        conditions: `Характеристики самого керамзитобетона: ${findCatalogueMaterial(materialId)!.source}. Растворные швы рассчитываются отдельно.`,
      },
      {
        label: 'Геометрия керамзитной кладки · указание пользователя',
        date: '10.10.2026',
        kind: 'user',
        conditions:
          'Размер блока для расчёта швов 400 × 188 мм; горизонтальный и вертикальный шов 12 мм. Начальная толщина слоя 400 мм — настройка шаблона, доступная для изменения.',
      },
    ],
  },
  sawdust: {
    text: 'Характеристики опилкобетона без раствора из ОСН-АПК 2.10.22.001-04, таблица 5.4. Δw = 7,5% — расчётное значение по аналогии с арболитом, не прямой норматив для опилкобетона. Швы учитываются отдельно; размеры и толщина редактируются.',
    aliases: ['опилкобетон', 'опилки'],
    sources: () => [
      ...sawdustConcreteSources(),
      {
        label: 'Геометрия опилкобетонной кладки · указание пользователя',
        date: '10.10.2026',
        kind: 'user',
        conditions:
          'Размер блока для расчёта швов 390 × 188 мм; горизонтальный и вертикальный шов 12 мм. Начальная толщина 390 мм — редактируемая настройка шаблона.',
      },
    ],
  },
}

function masonryTemplateEntry(template: MasonryTemplate): CatalogueEntry {
  const { unitWidthMm, unitHeightMm, horizontalJointMm, verticalJointMm } = template.geometry
  const family = FAMILIES[template.family]!
  return assemblyEntry(
    template.id,
    template.name,
    'Блоки',
    `Камень ${unitWidthMm} × ${unitHeightMm} мм. Цементно-песчаный раствор: горизонтальный шов ${horizontalJointMm} мм, вертикальный ${verticalJointMm} мм. ${family.text}`,
    [masonryLayer(template)],
    ['блок', 'кладка', ...family.aliases],
    ['Стены'],
    family.sources(template.materialId),
  )
}

export const masonryTemplateEntries: readonly CatalogueEntry[] = masonryTemplates.map(masonryTemplateEntry)

export const brickTemplateEntries: readonly CatalogueEntry[] = brickMasonryTemplates.map(template => ({
  ...assemblyEntry(
    template.id,
    template.name,
    'Кирпич',
    `Одинарный кирпич 250 × 120 × 65 мм; пустотность ${template.voidPct}%. Цементно-песчаный раствор: горизонтальный и вертикальный шов ${template.geometry.horizontalJointMm} мм. Характеристики кирпича без раствора; швы учитываются отдельно. λА = λБ — согласованное допущение.${
      template.synthetic ? ' Параметры силикатного кирпича усреднены по указанию пользователя.' : ''
    }`,
    [masonryLayer(template)],
    ['кирпич', 'кладка', template.family],
    ['Стены'],
    brickTemplateSources(template),
  ),
  family: template.family,
}))
