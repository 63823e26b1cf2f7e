/*
 * Turns what the lists say of one settlement into the sections of its record. Each section is
 * available with values, ambiguous with values and a caveat, or missing with a note that tells
 * where to look. Small builders choose the case and share two helpers that fix the shape, so a gap
 * keeps its reason and a section its source. Map layers are attached in one place at the end.
 */
import { climateValues } from '@marlox/climate-selector'
import type { ReferenceSection, SectionId, SectionValue } from '@marlox/climate-selector/reference-types'
import type { ClimateProfile } from '@marlox/climate-selector/types'
import { layersOfSection } from '@marlox/reference-assets'
import { lightCoefficients } from './light-coefficients.ts'
import type { ListedRoadZone, ListedSettlement } from './listed-settlement.ts'
import { loadSection, snowSection } from './load-sections.ts'
import { nearestPlaces, neighboursText } from './nearest-places.ts'
import { SOURCE_OF_NORM } from './sources.ts'

/** What the lists know beyond the place itself. */
interface Surroundings {
  /** The settlements that have a climate. */
  stations: readonly ListedSettlement[]
  /**
   * Zones given for a whole region, used when a settlement has none of its own.
   */
  roadZones: readonly ListedRoadZone[]
}

/**
 * Construction conditions of a settlement as far as the lists know them; the freezing depth is left to
 * the reader, who calculates it from the climate. A value that the list lacks may still stand in the
 * norm: doubtful ones were left out, so no note may say that the norm has none.
 */
export function sections(
  place: ListedSettlement,
  climate: ClimateProfile | undefined,
  { stations, roadZones }: Surroundings,
): ReferenceSection[] {
  return [
    climate ? available('climate', 'climate-sp', climateValues(climate)) : missingClimate(place, stations),
    seismicSection(place),
    snowSection(place),
    loadSection(place, 'wind'),
    loadSection(place, 'ice'),
    missing('moisture', 'sp50-moisture-map', 'СП 50.13330.2024 даёт зоны влажности только картой.'),
    lightSection(place),
    roadSection(place, roadZones),
    missing('geology', 'sp115', 'СП 115.13330.2016 даёт категории опасности только обзорными картами.'),
  ].map(section => {
    // A section without map layers gets no layers member at all, rather than an empty list.
    const layers = layersOfSection(section.id)
    return layers.length ? { ...section, layers } : section
  })
}

/** Which station stands for a place is for the designer to decide. */
function missingClimate(place: ListedSettlement, stations: readonly ListedSettlement[]): ReferenceSection {
  // The nearest stations are named as a hint, as in "Рязань (18 км)"; none of their values is
  // taken over, and the section stays missing.
  const nearest = neighboursText(nearestPlaces(place, stations))
  return missing(
    'climate',
    'climate-sp',
    `У пункта нет своей строки в таблицах СП 131.13330.2025. Ближайшие пункты таблиц: ${nearest}.`,
  )
}

function seismicSection({ seismic }: ListedSettlement): ReferenceSection {
  if (!seismic) {
    return missing(
      'seismic',
      'sp14-list',
      'Значение для пункта не установлено: сверьтесь со списком СП 14.13330.2018 и картами ОСР-2015.',
    )
  }
  const { a, b, c, norm } = seismic
  // A null on one map is a reading, shown as "менее 6". Only when the settlement has no seismic
  // entry at all is the section missing, so the two must not be merged.
  const maps: [string, number | null][] = [
    ['Карта А · 10 %', a],
    ['Карта В · 5 %', b],
    ['Карта С · 1 %', c],
  ]
  return available(
    'seismic',
    norm,
    maps.map(([label, points]) => ({ label, value: points ?? 'менее 6', unit: 'баллов' })),
  )
}

function lightSection({ light }: ListedSettlement): ReferenceSection {
  if (!light)
    return missing(
      'light',
      'sp52-light',
      'Группа для этого региона не установлена: сверьтесь с СП 52.13330.2016.',
    )
  const { group, norm } = light
  // The coefficients are looked up by the group and travel beside the values, because the
  // section's value shows only the group itself.
  return {
    ...available('light', norm, [{ label: 'Группа светового климата', value: group }]),
    light: { coefficients: [{ group, values: lightCoefficients(group) }] },
  }
}

function roadSection({ road, region }: ListedSettlement, zones: readonly ListedRoadZone[]): ReferenceSection {
  // A zone of the settlement itself wins and gives an available section without notes. Otherwise
  // the zone of its region is used but marked ambiguous; a region without an entry leaves the
  // section missing.
  if (road) return roadZone(road.zone)
  const area = zones.find(zone => zone.region === region)
  if (!area) {
    return missing(
      'road',
      'sp34-road',
      'СП 34.13330.2012 даёт дорожно-климатические зоны картой и описанием границ.',
    )
  }
  // The status and notes must follow the spread, since roadZone() sets the section as available
  // with no notes.
  return {
    ...roadZone(area.zone),
    status: 'ambiguous',
    notes: [
      `${area.norm}: ${area.named} — зона ${area.zone}. Что сюда входит весь регион — толкование, а не слова нормы; примечание о горных районах не учтено.`,
    ],
  }
}

function roadZone(zone: string): ReferenceSection {
  // The zone is both the shown value and the single candidate; the subzone is marked as missing
  // even when the zone is sure.
  return {
    ...available('road', 'sp34-road', [{ label: 'Дорожно-климатическая зона', value: zone }]),
    road: { candidates: [zone], subzoneStatus: 'missing' },
  }
}

function available(id: SectionId, source: string, values: SectionValue[]): ReferenceSection {
  // The source may be a norm as the list words it or already an id: "СП 14.13330.2018, приложение
  // А" becomes sp14-list, while sp34-road has no entry and passes unchanged. A wording that is not
  // in the table would end up as the id.
  return { id, status: 'available', values, sources: [SOURCE_OF_NORM[source] ?? source], notes: [] }
}

function missing(id: SectionId, source: string, note: string): ReferenceSection {
  // Here the source is taken as it is, so callers must pass an id from the sources list, not the
  // wording of a norm.
  return { id, status: 'missing', values: [], sources: [source], notes: [note] }
}
