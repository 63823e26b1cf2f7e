import { climateValues } from '@marlox/climate-selector'
import type { ReferenceSection, SectionId, SectionValue } from '@marlox/climate-selector/reference-types'
import type { ClimateProfile } from '@marlox/climate-selector/types'
import { layersOfSection } from '@marlox/reference-assets'
import { lightCoefficients } from './light-coefficients.ts'
import type { ListedSettlement } from './listed-settlement.ts'
import { SOURCE_OF_NORM } from './sources.ts'

/**
 * Construction conditions of a settlement as far as norms state them for it by name; the freezing depth
 * is left to the reader, who calculates it from the climate. A value that the list lacks may still stand
 * in the norm: doubtful ones were left out, so no note may say that the norm has none.
 */
export function sections(place: ListedSettlement, climate?: ClimateProfile): ReferenceSection[] {
  return [
    climateSection(climate),
    seismicSection(place),
    snowSection(place),
    missing('wind', 'СП 20.13330.2016 даёт ветровые районы только картой.'),
    missing('ice', 'СП 20.13330.2016 даёт гололёдные районы только картой.'),
    missing('moisture', 'СП 50.13330.2024 даёт зоны влажности только картой.'),
    lightSection(place),
    roadSection(place),
    missing('geology', 'СП 115.13330.2016 даёт категории опасности только обзорными картами.'),
  ].map(section => {
    const layers = layersOfSection(section.id)
    return layers.length ? { ...section, layers } : section
  })
}

function climateSection(climate?: ClimateProfile): ReferenceSection {
  if (!climate) return missing('climate', 'Пункта нет в таблицах СП 131.13330.2025.')
  return available('climate', 'climate-sp', climateValues(climate))
}

function seismicSection({ seismic }: ListedSettlement): ReferenceSection {
  if (!seismic) {
    return missing(
      'seismic',
      'Значение для пункта не установлено: сверьтесь со списком СП 14.13330.2018 и картами ОСР-2015.',
    )
  }
  const { a, b, c, norm } = seismic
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

function snowSection({ snow }: ListedSettlement): ReferenceSection {
  if (!snow)
    return missing(
      'snow',
      'Значение для пункта не установлено: сверьтесь с таблицей К.1 и картой снеговых районов СП 20.13330.2016.',
    )
  return available('snow', snow.norm, [{ label: 'Вес снегового покрова Sg', value: snow.sg, unit: 'кПа' }])
}

function lightSection({ light }: ListedSettlement): ReferenceSection {
  if (!light) return missing('light', 'Группа светового климата для этого региона не установлена.')
  const { group, norm } = light
  return {
    ...available('light', norm, [{ label: 'Группа светового климата', value: group }]),
    light: { coefficients: [{ group, values: lightCoefficients(group) }] },
  }
}

function roadSection({ road }: ListedSettlement): ReferenceSection {
  if (!road)
    return missing('road', 'СП 34.13330.2012 даёт дорожно-климатические зоны картой и описанием границ.')
  return {
    ...available('road', road.norm, [{ label: 'Дорожно-климатическая зона', value: road.zone }]),
    road: { candidates: [road.zone], subzoneStatus: 'missing' },
  }
}

function available(id: SectionId, source: string, values: SectionValue[]): ReferenceSection {
  return { id, status: 'available', values, sources: [SOURCE_OF_NORM[source] ?? source], notes: [] }
}

function missing(id: SectionId, note: string): ReferenceSection {
  return { id, status: 'missing', values: [], sources: [], notes: [note] }
}
