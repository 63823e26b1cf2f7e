import type { DatabaseSync } from 'node:sqlite'

/** Columns that would hold serialised values or a second copy of the names, as "table/column". */
export function payloadColumns(db: DatabaseSync): string[] {
  return db
    .prepare(
      `select t.name || '/' || c.name as name from sqlite_schema t, pragma_table_info(t.name) c
       where t.type = 'table' and (c.name in ('json', 'search_text') or upper(c.type) = 'BLOB')`,
    )
    .all()
    .map(({ name }) => name as string)
}
