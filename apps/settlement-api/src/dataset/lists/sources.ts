/*
 * Holds the sources that sections cite by id, with the edition, the method and a note for each.
 * The whole list goes into the manifest, and a separate table translates the wording of norms in
 * the settlement list into these ids. Sections and sources are tied by plain strings, so an id
 * renamed here must be renamed where it is cited, or the reference leads nowhere.
 */
import type { ReferenceSource } from '@marlox/climate-selector/reference-types'
import type { Load } from '@marlox/reference-assets'

/**
 * One address serves for the norms; the two gazetteers carry their own.
 */
const PUBLISHER = 'https://www.minstroyrf.gov.ru/'

/** The norm gives the districts of a load as a map and their values as a table. */
function loadSources(load: Load, map: number, table: string): ReferenceSource[] {
  // Shared by both entries, which differ in what they vouch for: the district is read from the
  // map, its value from the table.
  const norm = { url: PUBLISHER, edition: '2016' }
  // For snow this gives sp20-snow-map and sp20-snow-rule. The load is part of the id, so three
  // calls make six distinct sources.
  return [
    {
      ...norm,
      id: `sp20-${load}-map`,
      title: `СП 20.13330.2016, карта ${map}`,
      method: 'map',
      note: 'Районы населённых пунктов сняты с карты третьими лицами; учтены ли изменения карты, неизвестно.',
    },
    {
      ...norm,
      id: `sp20-${load}-rule`,
      title: 'СП 20.13330.2016 «Нагрузки и воздействия»',
      method: 'table',
      note: `Таблица ${table}`,
    },
  ]
}

/**
 * The list is part of the content that the release digest covers, so even a reworded note gives
 * the next release another version. Ids have to be unique, because a section names its source by
 * nothing else.
 */
export const sources: ReferenceSource[] = [
  {
    id: 'climate-sp',
    title: 'СП 131.13330.2025 «Строительная климатология»',
    url: PUBLISHER,
    edition: '2025',
    method: 'table',
    note: 'Таблицы 5.1, 7.1 и 11.1. Давление водяного пара для Воркуты и Канска — по редакции 2020 года.',
  },
  {
    id: 'sp20-table-k',
    title: 'СП 20.13330.2016 «Нагрузки и воздействия»',
    url: PUBLISHER,
    edition: '2016',
    method: 'table',
    note: 'Таблица К.1',
  },
  ...loadSources('snow', 1, '10.1'),
  ...loadSources('wind', 2, '11.1'),
  ...loadSources('ice', 3, '12.1'),
  {
    id: 'sp50-moisture-map',
    title: 'СП 50.13330.2024 «Тепловая защита зданий»',
    url: PUBLISHER,
    edition: '2024',
    method: 'overview',
    note: 'Карта зон влажности в справочник не входит.',
  },
  {
    id: 'sp115',
    title: 'СП 115.13330.2016 «Геофизика опасных природных воздействий»',
    url: PUBLISHER,
    edition: '2016',
    method: 'overview',
    note: 'Карты опасных процессов в справочник не входят.',
  },
  {
    id: 'sp14-list',
    title: 'СП 14.13330.2018 «Строительство в сейсмических районах»',
    url: PUBLISHER,
    edition: '2018, карты ОСР-2015',
    method: 'table',
    note: 'Приложение А',
  },
  {
    id: 'sp52-light',
    title: 'СП 52.13330.2016 «Естественное и искусственное освещение»',
    url: PUBLISHER,
    edition: '2016',
    method: 'table',
    note: 'Таблица 5.1, приложение Е',
  },
  {
    id: 'snip23-light',
    title: 'СНиП 23-05-95* «Естественное и искусственное освещение»',
    url: PUBLISHER,
    edition: '1995',
    method: 'table',
    note: 'Приложение Д: группа светового климата Республики Алтай.',
  },
  {
    id: 'sp34-road',
    title: 'СП 34.13330.2012 «Автомобильные дороги»',
    url: PUBLISHER,
    edition: '2012',
    method: 'table',
    note: 'Приложение Б',
  },
  {
    id: 'sp22',
    title: 'СП 22.13330.2016 «Основания зданий и сооружений»',
    url: PUBLISHER,
    edition: '2016',
    method: 'calculation',
    note: 'Пункт 5.5.3',
  },
  {
    id: 'geonames',
    title: 'GeoNames',
    url: 'https://www.geonames.org/',
    edition: 'CC BY 4.0',
    method: 'gazetteer',
    note: 'Названия и координаты части населённых пунктов.',
  },
  {
    id: 'meteostat',
    title: 'Meteostat',
    url: 'https://meteostat.net/',
    edition: 'CC BY 4.0',
    method: 'gazetteer',
    note: 'Координаты части метеостанций.',
  },
]

/** Source of a norm as the list of settlements names it. */
export const SOURCE_OF_NORM: Readonly<Record<string, string>> = {
  'СП 14.13330.2018, приложение А': 'sp14-list',
  'СП 52.13330.2016, приложение Е': 'sp52-light',
  'СНиП 23-05-95*, приложение Д': 'snip23-light',
}
