import type { DatabaseSync } from 'node:sqlite'
import { weightScore } from '@marlox/climate-selector/search-text'
import { quoteIdentifier, type RelationalReader } from '../storage/relational-data.ts'
import { wholeColumns } from '../storage/whole-columns.ts'

const MEMBER_KINDS = {
  locality: 'string',
  aliases: 'node',
  region: 'string',
  district: 'string',
  population: 'number',
}
type Member = keyof typeof MEMBER_KINDS
const members = Object.keys(MEMBER_KINDS) as Member[]

/**
 * What search needs of every settlement, as columns of numbers and text ids: a query that matches tens
 * of thousands of places is ranked without reading one of them.
 */
export interface SearchPlaces {
  length: number
  rowIds: Float64Array
  codes: Uint32Array
  ids: Uint32Array
  spIds: Uint32Array
  localities: Uint32Array
  /** Further names of all places in one list, and where those of each place begin in it. */
  aliases: Uint32Array
  aliasStarts: Uint32Array
  regions: Uint32Array
  districts: Uint32Array
  /** The part of the score that does not depend on the query. */
  weights: Float64Array
}

/** Names of one of the places. */
export function namesOf(places: SearchPlaces, texts: readonly (string | undefined)[], at: number) {
  const { localities, aliases, aliasStarts, regions, districts } = places
  const text = (id: number | undefined) => texts[id ?? 0] ?? ''
  return {
    locality: text(localities[at]),
    aliases: Array.from(aliases.subarray(aliasStarts[at], aliasStarts[at + 1]), text),
    region: text(regions[at]),
    district: text(districts[at]),
  }
}

/** The settlements of one version, or of every version in the file. */
export function loadSearchPlaces(db: DatabaseSync, reader: RelationalReader, version?: number): SearchPlaces {
  const source = version === undefined ? 'settlements' : `settlements where version = ${version}`
  const rows = wholeColumns<number>(db, ['row_id', 'code', 'id', 'sp_id', 'node'], source)
  const [rowIds, codes, ids, spIds, nodes] = rows as [number[], number[], number[], number[], number[]]
  const place = loadMembers(db, reader, nodes)
  const weights = new Float64Array(nodes.length)
  for (let at = 0; at < nodes.length; at++) {
    const normative =
      Boolean(reader.texts[spIds[at] ?? 0]) || reader.texts[ids[at] as number]?.startsWith('sp131-')
    weights[at] = weightScore(Boolean(normative), place.population[at] as number)
  }
  return {
    length: nodes.length,
    rowIds: new Float64Array(rowIds),
    codes: new Uint32Array(codes),
    ids: new Uint32Array(ids),
    spIds: new Uint32Array(spIds),
    localities: new Uint32Array(place.locality),
    ...loadAliases(db, reader, place.aliases),
    regions: new Uint32Array(place.region),
    districts: new Uint32Array(place.district),
    weights,
  }
}

/** Each table of places is read once: to join it for each of many layouts would take seconds. */
function loadMembers(db: DatabaseSync, reader: RelationalReader, nodes: readonly number[]) {
  const shapes = new Set<number>()
  const positions = new Array<number>(reader.nodeLimit)
  const twins: [number, number][] = []
  for (let at = 0; at < nodes.length; at++) {
    const node = nodes[at] as number
    const twin = positions[node]
    if (twin === undefined) positions[node] = at
    else twins.push([at, twin])
    shapes.add(reader.shapeOf(node))
  }
  const columns = Object.fromEntries(members.map(name => [name, new Float64Array(nodes.length)]))
  for (const shape of shapes) {
    const names = members.filter(name => isStored(reader, shape, name))
    const stored = ['node', ...names.map(name => quoteIdentifier(`f_${name}`))]
    const [shapeNodes = [], ...values] = wholeColumns<number>(db, stored, `value_${shape}`)
    names.forEach((name, column) => {
      const from = values[column] as number[]
      const to = columns[name] as Float64Array
      for (let at = 0; at < from.length; at++) {
        const position = positions[shapeNodes[at] as number]
        if (position !== undefined) to[position] = from[at] as number
      }
    })
  }
  for (const column of Object.values(columns))
    for (const [at, twin] of twins) column[at] = column[twin] as number
  return columns as Record<Member, Float64Array>
}

function loadAliases(db: DatabaseSync, reader: RelationalReader, nodes: Float64Array) {
  const lists = new Map<number, number[]>()
  for (const shape of new Set(
    Array.from(
      nodes.filter(node => node),
      node => reader.shapeOf(node),
    ),
  )) {
    const fields = reader.shapes[shape]?.fields ?? []
    if (fields.some(field => field.kind !== 'string')) throw new Error('Invalid settlement search field')
    const columns = fields.map(field => quoteIdentifier(`f_${field.name}`))
    const [shapeNodes = [], ...texts] = wholeColumns<number>(db, ['node', ...columns], `value_${shape}`)
    shapeNodes.forEach((node, at) => {
      lists.set(
        node,
        texts.map(column => column[at] as number),
      )
    })
  }
  const aliases: number[] = []
  const aliasStarts = new Uint32Array(nodes.length + 1)
  for (let at = 0; at < nodes.length; at++) {
    if (nodes[at]) aliases.push(...(lists.get(nodes[at] as number) ?? []))
    aliasStarts[at + 1] = aliases.length
  }
  return { aliases: new Uint32Array(aliases), aliasStarts }
}

function isStored(reader: RelationalReader, shape: number, name: Member): boolean {
  const kind = reader.shapes[shape]?.fields.find(field => field.name === name)?.kind ?? 'null'
  if (kind === MEMBER_KINDS[name]) return true
  if (kind !== 'null' && name !== 'population') throw new Error('Invalid settlement search field')
  return false
}
