import type { ReferenceSource } from '@marlox/climate-selector/reference-types'

const PUBLISHER = 'https://www.minstroyrf.gov.ru/'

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
    method: 'calculation',
    note: 'Названия и координаты части населённых пунктов.',
  },
  {
    id: 'meteostat',
    title: 'Meteostat',
    url: 'https://meteostat.net/',
    edition: 'CC BY 4.0',
    method: 'calculation',
    note: 'Координаты части метеостанций.',
  },
]

/** Source of a norm as the list of settlements names it. */
export const SOURCE_OF_NORM: Readonly<Record<string, string>> = {
  'СП 20.13330.2016, таблица К.1': 'sp20-table-k',
  'СП 14.13330.2018, приложение А': 'sp14-list',
  'СП 52.13330.2016, приложение Е': 'sp52-light',
  'СНиП 23-05-95*, приложение Д': 'snip23-light',
  'СП 34.13330.2012, приложение Б': 'sp34-road',
}
