/*
 * Turns two frozen tables of rows into the records that share codes name by position, with maps
 * from id back to position. A row supplies the numbers, while the texts of a material come from
 * the current catalogue when it still knows the id. The second codebook is built from the rows of
 * the first followed by the extension, so a position valid in the first means the same material in
 * both. Both books are expanded once, when the module loads.
 */
import { type EnvelopeClimate, findCatalogueMaterial, type ThermalMaterial } from '@marlox/thermal-core'
import { fixSavedClimate } from '../model/outside-conditions.ts'
import codebookV1 from './codebook-v1.json' with { type: 'json' }
import codebookV2Extension from './codebook-v2-extension.json' with { type: 'json' }
import { CLIMATE_NUMBER_FIELDS, MATERIAL_NUMBER_FIELDS } from './link-fields.ts'

/** Records that links name by their position. */
export type Codebook = {
  materials: readonly ThermalMaterial[]
  climates: readonly EnvelopeClimate[]
  /**
   * Inverse of the array: the record at materialCodes.get(id) is the one with that id. The writer
   * looks codes up here and the reader indexes the array, so both must come from the same table.
   */
  materialCodes: ReadonlyMap<string, number>
  climateCodes: ReadonlyMap<string, number>
}

type Cell = string | number | readonly number[] | null

/** A material row is its id and nine numbers; a climate row four texts, four numbers and two yearly lists. */
type CodebookTable = {
  materials: readonly (readonly Cell[])[]
  climates: readonly (readonly Cell[])[]
}

const CLIMATE_VALUE_FIELDS = [
  ...CLIMATE_NUMBER_FIELDS,
  'monthlyMeanTemperatureC',
  'monthlyVaporPressureHpa',
] as const

/** Rows that were frozen with the values of the norm's previous edition, by the density listed there. */
const PREVIOUS_EDITION_DENSITIES: ReadonlyMap<string, number> = new Map([
  ['sp50-m-033', 20],
  ['sp50-m-036', 15],
])

/** Texts follow the catalogue, numbers stay those of the row. */
function expandMaterial([id, ...values]: readonly Cell[]): ThermalMaterial {
  const name = id as string
  // The spread makes a copy, because the steps below overwrite and delete fields and must not
  // touch the catalogue's own entry.
  const material: ThermalMaterial = {
    ...(findCatalogueMaterial(name) ?? { id: name, name, category: 'Материал', source: '' }),
  }
  // Cell 1 of the row is values[0] and belongs to the first field name. A null deletes the field,
  // so a number added to the catalogue later cannot change what an old link means.
  MATERIAL_NUMBER_FIELDS.forEach((field, index) => {
    const value = values[index]
    if (typeof value === 'number') material[field] = value
    else delete material[field]
  })
  const density = PREVIOUS_EDITION_DENSITIES.get(name)
  if (density !== undefined)
    material.source += `; значения по СП 50.13330.2012, приложение Т, таблица Т.1, плотность ${density} кг/м³`
  return material
}

function expandClimate([id, locality, region, source, ...values]: readonly Cell[]): EnvelopeClimate {
  // Null cells are dropped so that the field is absent instead of null; a 0 stays, as it is a real
  // value.
  const known = CLIMATE_VALUE_FIELDS.map((field, index) => [field, values[index]] as const).filter(
    ([, value]) => value !== null,
  )
  return fixSavedClimate({
    id,
    locality,
    region,
    source,
    country: 'Россия',
    ...Object.fromEntries(known),
  } as EnvelopeClimate)
}

function positions(records: readonly { id?: string }[]): Map<string, number> {
  return new Map(records.map((record, position) => [record.id!, position]))
}

export function expandCodebook(table: CodebookTable): Codebook {
  const materials = table.materials.map(expandMaterial)
  const climates = table.climates.map(expandClimate)
  return {
    materials,
    climates,
    materialCodes: positions(materials),
    climateCodes: positions(climates),
  }
}

export const SHARE_CODEBOOK_V1 = expandCodebook(codebookV1)

/**
 * Order matters here: extension rows placed before or between the first ones would shift the codes
 * that existing links carry.
 */
export const SHARE_CODEBOOK_V2 = expandCodebook({
  materials: [...codebookV1.materials, ...codebookV2Extension.materials],
  climates: codebookV1.climates,
})
