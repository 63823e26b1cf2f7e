/*
 * Stands in for the settlement service and the map files in browser tests. TestService catches the
 * requests of a Playwright page, notes each data and service request in asked, and replies from
 * broken if a test has put an entry there, otherwise from the fixtures. The fixtures refer to each
 * other by code, layer and source id, so a change to one may need a change in another.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import type { ReferenceManifest, ReferenceSection, SettlementPlace } from '@marlox/climate-selector'
import { NORMATIVE_PROFILES } from '@marlox/climate-selector/normative-profiles'
import { mapLayers, optimizeMaps } from '@marlox/reference-assets'
import type { Page } from 'playwright-core'

const layers = mapLayers('ru-reference-1')

/**
 * The last map layer is repeated under the id geology-karst, which gives the karst process below a
 * layer to point at. The source odd has an address that is neither http nor https.
 */
export const manifest: ReferenceManifest = {
  version: 'ru-reference-1',
  climateVersion: 'ru-1-v1',
  total: 232616,
  shardSize: 1024,
  sources: [
    {
      id: 'climate-sp',
      title: 'СП 131.13330.2025 «Строительная климатология»',
      url: 'https://norms.example/sp131',
      edition: '2025',
      method: 'table',
      page: 12,
      note: 'Таблицы 5.1, 7.1 и 11.1',
      sha256: 'ab'.repeat(32),
    },
    {
      id: 'sp14-list',
      title: 'СП 14.13330.2018',
      url: 'https://norms.example/sp14',
      edition: '2018',
      method: 'table',
    },
    { id: 'odd', title: 'Карта', url: 'javascript:alert(1)', edition: '1', method: 'map' },
    {
      id: 'sp115-karst',
      title: 'СП 115.13330.2016, карст',
      url: 'https://norms.example/',
      edition: '2016',
      method: 'overview',
    },
  ],
  layers: [...layers, { ...layers.at(-1)!, id: 'geology-karst', title: 'Карст' }],
  coverage: { seismic: { available: 1840, missing: 3075 }, climate: { available: 541 } },
  capitals: [
    { code: 1, name: 'Рязань', latitude: 54.63, longitude: 39.74 },
    { code: 7, name: 'Сочи', latitude: 43.5855, longitude: 39.7231 },
  ],
  lightCoefficientRows: [
    { opening: 'В наружных стенах зданий', orientation: 'С' },
    { opening: 'В наружных стенах зданий', orientation: 'СВ-СЗ' },
    { opening: 'В зенитных фонарях', orientation: '-' },
  ],
}

export const alekanovo: SettlementPlace = {
  code: 162525,
  id: 'osm:n296970004',
  locality: 'Алеканово',
  region: 'Рязанская область',
  district: 'Рязанский муниципальный округ',
  latitude: 54.6264236,
  longitude: 39.9789387,
  available: true,
  datasetVersion: 'ru-1-v1',
}

/**
 * Shares its code and coordinates with the second capital of the manifest. Unlike Алеканово, it
 * also has an spId.
 */
export const sochi: SettlementPlace = {
  code: 7,
  id: 'osm:n34043670',
  spId: 'sp131-0533-soci',
  locality: 'Сочи',
  region: 'Краснодарский край',
  latitude: 43.5855,
  longitude: 39.7231,
  available: true,
  datasetVersion: 'ru-1-v1',
}

/**
 * Comes from the normative profiles rather than from the settlements map, so the search lists it
 * but no record is looked up through it.
 */
export const station: SettlementPlace = {
  ...NORMATIVE_PROFILES.find(({ id }) => id === 'sp131-0118-irkutsk')!,
  available: true,
}

/**
 * Starts from an available section with empty lists; the spread comes last, so whatever is passed
 * in replaces these defaults.
 */
const section = (id: ReferenceSection['id'], more: Partial<ReferenceSection>): ReferenceSection => ({
  id,
  status: 'available',
  values: [],
  sources: [],
  notes: [],
  ...more,
})

const seismicValue = (letter: string, value: number) => ({ label: `Карта ${letter}`, value, unit: 'баллов' })

/**
 * The same sections go out with each record, whichever settlement is asked for. They differ on
 * purpose in state: wind is missing and has a null value, road is ambiguous with two candidates,
 * and snow names only the table as its source, so its card reads "Sg по таблице К.1" without the
 * part about the map.
 */
const sections = {
  seismic: section('seismic', {
    values: [seismicValue('А', 8), seismicValue('В', 8), seismicValue('С', 9)],
    layers: ['seismic-a', 'seismic-b', 'seismic-c', 'seismic-x'],
    sources: ['sp14-list', 'odd', 'unknown'],
    notes: ['По списку ОСР-2015.'],
  }),
  snow: section('snow', {
    values: [{ label: 'Нормативная нагрузка Sg', value: 1.45, unit: 'кПа', note: 'На 1 м² земли' }],
    sources: ['sp20-table-k'],
    layers: ['snow'],
  }),
  wind: section('wind', {
    status: 'missing',
    values: [{ label: 'Район', value: null, unit: 'кПа' }],
    notes: ['Ветровые районы даёт только карта.'],
  }),
  moisture: section('moisture', {
    values: [{ label: 'Зона', value: 'Нормальная', unit: '' }],
    moisture: { conditions: [{ regime: 'Сухой', condition: 'А' }, { regime: 'Мокрый' }] },
  }),
  ice: section('ice', {
    values: [{ label: 'Условия определения b', value: 'Высота до 10 м, провод диаметром 10 мм' }],
  }),
  light: section('light', {
    layers: ['light'],
    values: [{ label: 'Группа', value: 1 }],
    light: { coefficients: [{ group: 1, values: [1, 0.9] }] },
  }),
  road: section('road', {
    status: 'ambiguous',
    road: { candidates: ['II', 'III'], subzoneStatus: 'missing' },
  }),
  geology: section('geology', {
    notes: ['Химическая суффозия не показана.', 'Обзорные карты.'],
    layers: ['geology-karst'],
    geology: {
      processes: [
        {
          id: 'karst',
          title: 'Карст',
          layer: 'geology-karst',
          value: 'Развит',
          status: 'ambiguous',
          alternatives: ['Развит', 'Не развит'],
          source: 'sp115-karst',
        },
        { id: 'suffosion', title: 'Суффозия', layer: 'geology-suffosion', status: 'missing' },
      ],
    },
  }),
}

/** The content of every map file, by its name. */
function readMaps(): Map<string, Buffer> {
  // The files are read into memory before the folder goes, so nothing is left on disk while the
  // tests run.
  const folder = mkdtempSync(join(tmpdir(), 'reference-maps-'))
  optimizeMaps(folder)
  const maps = readdirSync(folder).map(file => [file, readFileSync(join(folder, file))] as const)
  rmSync(folder, { recursive: true })
  return new Map(maps)
}

/** The settlement service and the static maps, for a page that runs without the program. */
export class TestService {
  /** Routes asked for, with their queries. */
  readonly asked: string[] = []
  /** Answers other than the usual ones, by the first part of the route. */
  readonly broken = new Map<string, { status: number } | { json: unknown }>()
  /** The record's own idea of each settlement. */
  readonly settlements = new Map([alekanovo, sochi].map(place => [String(place.code), place]))
  /**
   * A test can put another manifest here without touching the shared constant; answer reads the
   * field anew at each request.
   */
  manifest = manifest
  /**
   * Each new TestService prepares the maps again, so it pays to share one between tests.
   */
  readonly #maps = readMaps()

  /**
   * Call this before the page is opened, or its first requests go past the routes. The handlers
   * look up broken, settlements and manifest when a request arrives, so changes made after this
   * call still count.
   */
  async serve(page: Page): Promise<void> {
    await page.route('**/reference/settlements/data/**', route => {
      // Map files are noted and looked up by bare name; a query is dropped here, unlike in the
      // service routes below.
      const file = basename(new URL(route.request().url()).pathname)
      this.asked.push(file)
      const broken = this.broken.get(file)
      return route.fulfill(broken ?? { body: this.#maps.get(file) })
    })
    await page.route('**/api/settlements/**', route => {
      const url = new URL(route.request().url())
      // The key is the last part of the path: a request for record?code=7 is noted in asked with
      // its query, but looked up in broken as plain "record".
      const name = url.pathname.split('/').at(-1)!
      this.asked.push(name + url.search)
      return route.fulfill(this.broken.get(name) ?? this.answer(name, url.searchParams))
    })
    // Visit statistics get fixed figures and are not noted in asked.
    await page.route('**/stat/**', route =>
      route.fulfill({ json: { visits: 12345, actions: 678, results: [] } }),
    )
  }

  answer(name: string, query: URLSearchParams): { status: number } | { json: unknown } {
    // Codes are map keys as strings because the query gives strings. An absent or unknown code
    // leaves this undefined, which only the record treats as an error.
    const settlement = this.settlements.get(query.get('code') ?? '')
    switch (name) {
      case 'manifest':
        return { json: this.manifest }
      case 'search':
        return { json: { options: [station, ...this.settlements.values()] } }
      case 'normative':
        return { json: NORMATIVE_PROFILES.find(({ id }) => id === query.get('id')) }
      case 'record': {
        if (!settlement) return { status: 404 }
        // The code and coordinates are repeated beside the settlement, at the top level of the
        // record.
        const { code, latitude, longitude } = settlement
        return { json: { code, latitude, longitude, settlement, sections } }
      }
      case 'profile': {
        // Any settlement gets the climate of the Moscow profile. The fields after the spread
        // override its own, and the code and version follow the request; for an unknown code the
        // settlementCode drops out of the JSON.
        const climate = NORMATIVE_PROFILES.find(({ id }) => id === 'sp131-0253-moskva')!
        return {
          json: {
            ...climate,
            sourceKind: 'era5',
            settlementCode: settlement?.code,
            datasetVersion: query.get('version'),
            source: 'ERA5-Land',
            qualityFlags: ['mountain'],
          },
        }
      }
      default:
        return { status: 404 }
    }
  }
}
