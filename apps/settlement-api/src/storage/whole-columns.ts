import type { DatabaseSync } from 'node:sqlite'

/** A column as a list whose indexes are the ids; no id is 0. */
export function columnById<Value>(db: DatabaseSync, table: string, name: string, none: Value): Value[] {
  const values = wholeColumn<Value>(db, table, name)
  const { smallest, largest, count } = idRange(db, table)
  if (smallest === 1 && largest === count) {
    values.unshift(none)
    return values
  }
  const sparse: Value[] = []
  wholeColumn<number>(db, table, 'id').forEach((id, at) => {
    sparse[id] = values[at] as Value
  })
  return sparse
}

function wholeColumn<Value>(db: DatabaseSync, table: string, name: string): Value[] {
  return wholeColumns<Value>(db, [name], `${table} order by id`)[0] as Value[]
}

/** Whole columns of a table. One JSON text is several times faster to fetch than as many rows. */
export function wholeColumns<Value>(db: DatabaseSync, names: readonly string[], source: string): Value[][] {
  const arrays = names.map((_, at) => `json_group_array(c${at})`)
  const columns = names.map((name, at) => `${name} c${at}`)
  const statement = db.prepare(`select ${arrays} from (select ${columns} from ${source})`)
  statement.setReturnArrays(true)
  return (statement.get() as unknown as string[]).map(json => JSON.parse(json))
}

/** Three queries, because one that asks for both ends reads the whole table. */
export function idRange(db: DatabaseSync, table: string) {
  const sql = `select (select min(id) from ${table}) smallest, (select max(id) from ${table}) largest,
    (select count(*) from ${table}) count`
  return db.prepare(sql).get() as { smallest: number; largest: number; count: number }
}
