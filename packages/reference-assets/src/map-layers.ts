/*
 * Describes the thematic maps of the norms and the category numbers that tie a legend colour to a
 * filled area. The load maps derive their legends from `DISTRICT_VALUES` through
 * `districtCategory`, which also numbers the places drawn on those maps, so both stay in step. The
 * table holds no file paths: `mapLayers` adds them for a release, and `layersOfSection` picks ids
 * by section.
 */
import type { LegendEntry, MapLayer, SectionId } from '@marlox/climate-selector/reference-types'
import { DISTRICT_VALUES, districtValueText, LOAD_UNITS, type Load } from './load-districts.ts'

/**
 * `name` is the file name without its extension; the full path depends on the release, so it waits
 * for `mapLayers`.
 */
type LayerText = Omit<MapLayer, 'file'> & { name: string }

/** Category of what a norm says nothing about. */
export const UNLISTED = 0
/** Category of a place that the seismic list marks with a dash. */
export const BELOW_SIX_POINTS = 5

/** Category of a place on whose district the published tables differ. */
const DISPUTED = -1

/** Greatest snow load of each class of the map, kPa. */
export const SNOW_CLASSES_KPA = [1, 1.5, 2, 2.5, Number.POSITIVE_INFINITY]

/** From the least load to the greatest; neighbouring districts differ in hue, since the discs are small. */
const LOAD_COLORS = ['#e8cf7a', '#8fc79a', '#4fa9c2', '#3468ad', '#7a4fa8', '#c0508f', '#b94433', '#59202b']

const base = (label: string): LegendEntry => ({ value: UNLISTED, label, color: '#eef1f2' })

const seismicLayers = (['a', 'b', 'c'] as const).map((map): LayerText => {
  // The key is Latin for ids and file names, the letter Cyrillic for the Russian texts, though the
  // two look alike.
  const letter = { a: 'А', b: 'В', c: 'С' }[map]
  return {
    id: `seismic-${map}`,
    name: `map-${map}-regions`,
    title: `Сейсмичность, карта ${letter}`,
    source: 'sp14-list',
    legend: [
      { value: BELOW_SIX_POINTS, label: 'Менее 6 баллов', color: '#8fb8a2' },
      { value: 6, label: '6 баллов', color: '#e8cf7a' },
      { value: 7, label: '7 баллов', color: '#e3a64f' },
      { value: 8, label: '8 баллов', color: '#d4773a' },
      { value: 9, label: '9 баллов', color: '#b94433' },
      { value: 10, label: '10 баллов', color: '#7f2337' },
      base('Между пунктами списка'),
    ],
    note: `Схематичная карта: населённые пункты списка ОСР-2015 для карты ${letter} (СП 14.13330.2018, приложение А). Между пунктами интенсивность не показана.`,
  }
})

/** The districts count from 1, in rising order. */
export function districtCategory(load: Load, district: string | undefined): number {
  // The order of keys in `DISTRICT_VALUES` sets the numbers: wind `Ia` is 1 and `I` is 2, whereas
  // snow `I` is 1, so a category has meaning only together with its load. A name missing from the
  // table gives 1 + -1 = 0, the same as `UNLISTED`.
  return district === undefined ? DISPUTED : 1 + Object.keys(DISTRICT_VALUES[load]).indexOf(district)
}

/**
 * `LOAD_COLORS` has eight entries, just enough for the eight districts of snow and of wind; a
 * ninth district needs a ninth colour, which the `!` keeps the type checker from asking for.
 */
function districtLayer(load: Load, title: string, map: number): LayerText {
  return {
    id: load,
    name: `map-${load}`,
    title,
    source: `sp20-${load}-map`,
    legend: [
      ...Object.keys(DISTRICT_VALUES[load]).map((district, index) => ({
        value: districtCategory(load, district),
        label: `${district} · ${districtValueText(load, district)} ${LOAD_UNITS[load]}`,
        color: LOAD_COLORS[index]!,
      })),
      { value: DISPUTED, label: 'Источники расходятся', color: '#8c9296' },
      base('Между пунктами'),
    ],
    note: `Схематичная карта: районы населённых пунктов, снятые третьими лицами с карты ${map} СП 20.13330.2016. Границы районов не показаны.`,
  }
}

/**
 * The manifest keeps this order. Values in the `snow-towns` legend are 1 plus the index in
 * `SNOW_CLASSES_KPA`, so the two must change together.
 */
const layers: LayerText[] = [
  ...seismicLayers,
  districtLayer('snow', 'Снеговые районы', 1),
  {
    id: 'snow-towns',
    name: 'map-snow-towns',
    title: 'Снег в городах таблицы К.1',
    source: 'sp20-table-k',
    legend: [
      { value: 1, label: 'Sg до 1,0 кПа', color: '#a9cfe3' },
      { value: 2, label: '1,05–1,5 кПа', color: '#6ba9cc' },
      { value: 3, label: '1,55–2,0 кПа', color: '#3a7fae' },
      { value: 4, label: '2,05–2,5 кПа', color: '#2a5688' },
      { value: 5, label: 'свыше 2,5 кПа', color: '#2b2f63' },
      base('Между городами таблицы'),
    ],
    note: 'Схематичная карта: нагрузка на 1 м² земли в городах таблицы К.1 СП 20.13330.2016. Между городами нагрузка не показана.',
  },
  districtLayer('wind', 'Ветровые районы', 2),
  districtLayer('ice', 'Гололёдные районы', 3),
  {
    id: 'light',
    name: 'map-light',
    title: 'Световой климат',
    source: 'sp52-light',
    legend: [
      { value: 1, label: 'Группа 1', color: '#d9dfb0' },
      { value: 2, label: 'Группа 2', color: '#f0d98a' },
      { value: 3, label: 'Группа 3', color: '#b9d3c9' },
      { value: 4, label: 'Группа 4', color: '#a3bfd6' },
      { value: 5, label: 'Группа 5', color: '#eab27c' },
      base('Группа не указана'),
    ],
    note: 'Схематичная карта: группы административных районов по СП 52.13330.2016, приложение Е (Республика Алтай — по СНиП 23-05-95*). Границы субъектов упрощены.',
    guides: [
      {
        points: [
          [86, 63],
          [149, 63],
        ],
        label: '63° с. ш.',
      },
      {
        points: [
          [131, 55],
          [138, 55],
        ],
        label: '55° с. ш.',
      },
    ],
  },
]

/** The maps that a release of the reference offers, for its manifest. */
export function mapLayers(referenceVersion: string): MapLayer[] {
  // For version `v2` the layer `ice` gets `v2/maps/map-ice.kvz`, and `name` is dropped from the
  // result.
  return layers.map(({ name, ...layer }) => ({ ...layer, file: `${referenceVersion}/maps/${name}.kvz` }))
}

/** Ids of the maps that show a section. */
export function layersOfSection(section: SectionId): string[] {
  // `snow` finds `snow` and `snow-towns`, `seismic` its three maps; the hyphen keeps out an id
  // that merely begins with the same letters.
  return layers.map(({ id }) => id).filter(id => id === section || id.startsWith(`${section}-`))
}
