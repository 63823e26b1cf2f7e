/*
 * Builds the snow, wind and ice sections of a settlement from its load district. A district listed
 * for the place itself comes first, then one agreed on by its neighbours; how it was found decides
 * the status and the notes. Snow has its own path for towns whose Sg comes from a separate table,
 * and falls back to the general path otherwise.
 */
import type { ReferenceSection, SectionValue } from '@marlox/climate-selector/reference-types'
import {
  DISTRICT_VALUES,
  districtValueText,
  isLeastValue,
  LOAD_UNITS,
  type Load,
} from '@marlox/reference-assets'
import { type FoundDistrict, neighboursDistrict, ownDistrict } from './find-district.ts'
import type { ListedSettlement } from './listed-settlement.ts'
import { neighboursText } from './nearest-places.ts'

const LOADS: Record<Load, { district: string; value: string; map: number; table: string }> = {
  snow: { district: 'Снеговой район', value: 'Вес снегового покрова Sg', map: 1, table: '10.1' },
  wind: { district: 'Ветровой район', value: 'Ветровое давление w₀', map: 2, table: '11.1' },
  ice: { district: 'Гололёдный район', value: 'Толщина стенки гололёда b', map: 3, table: '12.1' },
}

/** Stands under the district wherever it is shown. */
const BASIS_NOTES: Record<FoundDistrict['basis'], string> = {
  copies: 'Снят с карты третьими лицами',
  'one-copy': 'Снят с карты третьими лицами, один источник',
  variants: 'Снят с карты третьими лицами, источники расходятся',
  neighbours: 'По соседним пунктам, снят с карты третьими лицами',
}

/** Snow. For the towns of table К.1 the norm takes Sg from there, whatever their district. */
export function snowSection(place: ListedSettlement): ReferenceSection {
  const own = ownDistrict(place, 'snow')
  // Neither a listed Sg nor a mark for table К.1 means that the district alone decides.
  if (!place.snow && !own?.inTableK) return loadSection(place, 'snow')

  // For a town marked for the table but without a listed figure the value is null, and the section
  // becomes ambiguous.
  const sg: SectionValue = { label: LOADS.snow.value, value: place.snow?.sg ?? null, unit: LOAD_UNITS.snow }
  // A listed Sg without an own district is still available; one whose district sources differ is
  // ambiguous.
  const section: ReferenceSection = {
    id: 'snow',
    status: place.snow && (!own || isSettled(own)) ? 'available' : 'ambiguous',
    values: [{ ...sg, note: 'По таблице К.1' }],
    sources: ['sp20-table-k'],
    notes: place.snow
      ? []
      : ['Sg этого города даёт таблица К.1, но её значение не установлено: сверьтесь с ней.'],
  }
  // Neighbours are not consulted on this path, so the section then shows Sg alone.
  if (!own) return section
  return {
    ...section,
    values: [districtValue(own, 'snow'), ...section.values],
    sources: [...section.sources, 'sp20-snow-map'],
    notes: [...section.notes, ...districtNotes(own, 'snow')],
  }
}

/** A load by the district of the place, else by that of its neighbours. */
export function loadSection(place: ListedSettlement, load: Load): ReferenceSection {
  const found = ownDistrict(place, load) ?? neighboursDistrict(place, load)
  const map = `sp20-${load}-map`
  if (!found) {
    const note = `Район для пункта не установлен: определите его по карте ${LOADS[load].map} СП 20.13330.2016.`
    return { id: load, status: 'missing', values: [], sources: [map], notes: [note] }
  }
  return {
    id: load,
    status: isSettled(found) ? 'available' : 'ambiguous',
    values: [districtValue(found, load), loadValue(found, load)],
    sources: [map, `sp20-${load}-rule`],
    notes: districtNotes(found, load),
  }
}

/**
 * Neighbours and differing sources give a district to show, but leave the section ambiguous.
 */
function isSettled({ basis }: FoundDistrict): boolean {
  return basis === 'copies' || basis === 'one-copy'
}

/**
 * Alternatives are shown together: II and III become "II / III".
 */
function districtValue({ basis, districts }: FoundDistrict, load: Load): SectionValue {
  return { label: LOADS[load].district, value: districts.join(' / '), note: BASIS_NOTES[basis] }
}

function loadValue({ districts }: FoundDistrict, load: Load): SectionValue {
  const [first = ''] = districts
  // Only a single district whose value is not a least value yields a number. Two districts, or a
  // least value, yield text, joined with " / " in the same order as the districts.
  const isFigure = districts.length === 1 && !isLeastValue(load, first)
  return {
    label: LOADS[load].value,
    value: isFigure
      ? DISTRICT_VALUES[load][first]!
      : districts.map(district => districtValueText(load, district)).join(' / '),
    unit: LOAD_UNITS[load],
    note: `По таблице ${LOADS[load].table}`,
  }
}

function districtNotes(found: FoundDistrict, load: Load): string[] {
  const { map } = LOADS[load]
  return [
    basisNote(found),
    `СП 20.13330.2016 даёт районы только картой ${map}. Здесь они взяты из таблиц, которые составили по ней третьи лица; поправки для горной местности не учтены.`,
  ]
}

function basisNote(found: FoundDistrict): string {
  // Each case returns, so a new basis without a case here fails type checking. The switch also
  // narrows the type, as only the neighbours basis carries a neighbours list.
  switch (found.basis) {
    case 'copies':
      return 'Район совпадает во всех прочитанных таблицах, где есть этот пункт.'
    case 'one-copy':
      return 'Район указан только в одной таблице и другими не подтверждён.'
    case 'variants':
      return `Таблицы расходятся: район ${found.districts.join(' или ')}. Определите его по карте.`
    case 'neighbours':
      return `Для самого пункта район не найден. Указан район трёх ближайших пунктов с данными: ${neighboursText(found.neighbours)}. Проверьте его по карте.`
  }
}
