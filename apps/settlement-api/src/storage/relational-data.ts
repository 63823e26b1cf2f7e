/*
 * Breaks JSON-like values into nodes and puts them together again. A node points to a shape, which
 * lists kind and fields, and its values lie in the table value_N of shape N; strings appear there
 * as text ids and nested values as node ids. The writer stores children before parents and reuses
 * equal texts, shapes and nodes through its maps. The reader loads texts and shapes once, then
 * walks a shape's fields alongside the columns of a node's row, so both sides must agree on field
 * order.
 */
import type { DatabaseSync, StatementSync } from 'node:sqlite'
import { setMember } from './set-member.ts'
import { columnById, idRange } from './whole-columns.ts'

/** Storage of records as typed columns: each text, layout and subtree stands in the file once. */

type ShapeKind = 'object' | 'array' | 'scalar'
/**
 * Null and derived fields take no column: the shape alone tells them. So {"a":null} and {"a":1}
 * have different shapes.
 */
type FieldKind = 'number' | 'boolean' | 'string' | 'node' | 'null' | 'derived'
type Column = number | string | null

interface Field {
  name: string
  kind: FieldKind
  /** Of a derived field: the settlement's member that holds its value, or "*" for the whole settlement. */
  source: string | null
}

/**
 * A kind that is missing here is stored without a column.
 */
const COLUMN_TYPES: Partial<Record<FieldKind, string>> = {
  number: 'real not null',
  boolean: 'integer not null',
  string: 'integer not null references text_values(id)',
  node: 'integer not null references value_nodes(id)',
}

/** One column of SQLite's limit of 2,000 is the node. */
const MOST_COLUMNS = 1999

/**
 * Creates the fixed tables only; the writer adds a value_N table for each shape as it meets it.
 * Versions and text ids of settlements point into text_values, while codes are plain numbers. The
 * user_version is what SettlementDatabase later reads as the schema.
 */
export function createRelationalSchema(db: DatabaseSync): void {
  db.exec(`
    create table text_values (id integer primary key, value text not null) strict;
    create table value_shapes (id integer primary key, kind text not null) strict;
    create table value_fields (
      shape integer not null, position integer not null, name text not null, kind text not null, source text,
      primary key (shape, position)
    ) strict, without rowid;
    create table value_nodes (
      id integer primary key, shape integer not null references value_shapes(id)
    ) strict;
    create table metadata (
      key text primary key, node integer not null references value_nodes(id)
    ) strict;
    create table settlements (
      version integer not null references text_values(id), code integer not null, row_id integer not null,
      id integer not null references text_values(id), sp_id integer references text_values(id),
      node integer not null references value_nodes(id),
      primary key (version, code)
    ) strict, without rowid;
    create table records (
      version integer not null references text_values(id), code integer not null,
      node integer not null references value_nodes(id),
      primary key (version, code)
    ) strict, without rowid;
    create table profiles (
      version integer not null references text_values(id), code integer not null,
      node integer not null references value_nodes(id),
      primary key (version, code)
    ) strict, without rowid;
    create table normative (
      version integer not null references text_values(id), id integer not null references text_values(id),
      node integer not null references value_nodes(id),
      primary key (version, id)
    ) strict, without rowid;
    pragma user_version = 5;
  `)
}

export function quoteIdentifier(name: string): string {
  // SQLite stops reading a statement at a NUL character, so a name with one cannot be quoted.
  if (name.includes('\0')) throw new Error('Invalid SQL name')
  return `"${name.replaceAll('"', '""')}"`
}

/**
 * Needs a database with a fresh schema and no other writer: ids are counted from 1 in memory, and
 * rows already in the file are not looked at.
 */
export class RelationalWriter {
  readonly texts = new Map<string, number>()
  readonly shapes = new Map<string, { id: number; insert: StatementSync }>()
  readonly nodes = new Map<string, number>()
  /**
   * Starts at 1, which leaves 0 free to mean "no node" and "no shape" on the reading side.
   */
  #nextNode = 1
  #db: DatabaseSync
  #insertText: StatementSync
  #insertShape: StatementSync
  #insertField: StatementSync
  #insertNode: StatementSync

  constructor(db: DatabaseSync) {
    this.#db = db
    this.#insertText = db.prepare('insert into text_values (id, value) values (?, ?)')
    this.#insertShape = db.prepare('insert into value_shapes (id, kind) values (?, ?)')
    this.#insertField = db.prepare(
      'insert into value_fields (shape, position, name, kind, source) values (?, ?, ?, ?, ?)',
    )
    this.#insertNode = db.prepare('insert into value_nodes (id, shape) values (?, ?)')
  }

  /** Id of a text in the pool. */
  text(value: string): number {
    const known = this.texts.get(value)
    if (known !== undefined) return known
    // The map grows by one with each new text, so ids run 1, 2, 3 without gaps.
    const id = this.texts.size + 1
    this.#insertText.run(id, value)
    this.texts.set(value, id)
    return id
  }

  /** Stores a value and gives its node; `derived` names the top-level fields that the settlement holds. */
  write(value: unknown, derived: Readonly<Record<string, string>> = {}): number {
    const kind: ShapeKind = Array.isArray(value)
      ? 'array'
      : typeof value === 'object' && value !== null
        ? 'object'
        : 'scalar'
    const fields: Field[] = []
    const columns: number[] = []
    for (const [name, member] of entriesOf(kind, value)) {
      // Without the own-member test, a field called toString would find the function that every
      // object inherits. Nested values are written without `derived`, so the same name deeper down
      // is stored normally.
      const source = (Object.hasOwn(derived, name) && derived[name]) || null
      // The member's own value is neither checked nor kept when the field is derived.
      const field: Field = { name, kind: source ? 'derived' : fieldKind(name, member), source }
      fields.push(field)
      if (field.kind === 'number') {
        // JSON has no NaN or infinity, and SQLite would turn NaN into null.
        if (!Number.isFinite(member)) throw new Error('Non-finite SQL value')
        columns.push(member as number)
      } else if (field.kind === 'boolean') columns.push(member ? 1 : 0)
      else if (field.kind === 'string') columns.push(this.text(member as string))
      else if (field.kind === 'node') columns.push(this.write(member))
    }
    const shape = this.#shape(kind, fields)
    // Children already have their ids here, and equal children have equal ids, so comparing this
    // short key compares whole subtrees. Shape 2 with text ids 1 and 2 gives "2:1,2".
    const key = `${shape.id}:${columns.join()}`
    const known = this.nodes.get(key)
    if (known !== undefined) return known
    const id = this.#nextNode++
    // The node's row comes first because the row in the shape's table refers to it.
    this.#insertNode.run(id, shape.id)
    shape.insert.run(id, ...columns)
    this.nodes.set(key, id)
    return id
  }

  #shape(kind: ShapeKind, fields: readonly Field[]) {
    // Field order is part of the key: {a, b} and {b, a} become two shapes, which is how member
    // order survives.
    const key = JSON.stringify([kind, ...fields.map(({ name, kind, source }) => [name, kind, source])])
    const known = this.shapes.get(key)
    if (known) return known
    const stored = fields.filter(field => COLUMN_TYPES[field.kind])
    // Checked before the first insert, so a refused layout leaves no shape row behind.
    checkColumns(stored)
    const id = this.shapes.size + 1
    this.#insertShape.run(id, kind)
    fields.forEach((field, position) => {
      this.#insertField.run(id, position, field.name, field.kind, field.source)
    })
    const table = quoteIdentifier(`value_${id}`)
    // The prefix keeps a field called "node" apart from the key column and gives an empty field
    // name a usable column.
    const columns = stored.map(field => `, ${quoteIdentifier(`f_${field.name}`)} ${COLUMN_TYPES[field.kind]}`)
    this.#db.exec(
      `create table ${table} (node integer primary key references value_nodes(id)${columns.join('')}) strict`,
    )
    const insert = this.#db.prepare(`insert into ${table} values (?${', ?'.repeat(stored.length)})`)
    const shape = { id, insert }
    this.shapes.set(key, shape)
    return shape
  }
}

function entriesOf(kind: ShapeKind, value: unknown): Iterable<[string, unknown]> {
  if (kind === 'scalar') return [['value', value]]
  // Positions serve as field names, so arrays of different length have different shapes.
  // Array.from also visits holes, as undefined, which fieldKind then refuses.
  if (kind === 'array') return Array.from(value as unknown[], (item, at) => [String(at), item])
  return Object.entries(value as object)
}

function fieldKind(name: string, value: unknown): FieldKind {
  // Has to come first, since typeof null is 'object' too.
  if (value === null) return 'null'
  const type = typeof value
  if (type === 'object') return 'node'
  if (type === 'number' || type === 'boolean' || type === 'string') return type
  throw new Error(`Unsupported SQL field ${name}`)
}

function checkColumns(fields: readonly Field[]): void {
  if (fields.length > MOST_COLUMNS) throw new Error(`Too many SQL fields: ${fields.length}`)
  const names = new Set<string>()
  for (const { name } of fields) {
    // SQLite ignores case in column names for ASCII letters only, so "Name" and "name" clash while
    // "Имя" and "имя" do not. Fields without a column are not passed in and cannot clash.
    const folded = name.replace(/[A-Z]/g, letter => letter.toLowerCase())
    if (names.has(folded)) throw new Error(`SQL field names differ only in letter case: ${name}`)
    names.add(folded)
  }
}

interface Shape {
  kind: ShapeKind
  fields: Field[]
  row: StatementSync
}

const MOST_CACHED_ROWS = 32_768
const DEEPEST_LEVEL = 100

export class RelationalReader {
  /** Text by id. */
  readonly texts: readonly (string | undefined)[]
  readonly ids: TextIds
  readonly shapes: Shape[] = []
  #shapeOfNode: ArrayLike<number | undefined>
  #rows = new Map<number, Column[]>()

  constructor(db: DatabaseSync) {
    this.texts = columnById<string | undefined>(db, 'text_values', 'value', undefined)
    this.ids = new TextIds(this.texts)
    const fields = db.prepare('select name, kind, source from value_fields where shape = ? order by position')
    for (const { id, kind } of db.prepare('select id, kind from value_shapes').all()) {
      const row = db.prepare(`select * from ${quoteIdentifier(`value_${id}`)} where node = ?`)
      // Rows as arrays let read() go by position: the node is at 0, the stored fields follow in
      // field order.
      row.setReturnArrays(true)
      this.shapes[id as number] = {
        kind: kind as ShapeKind,
        fields: fields.all(id as number) as unknown as Field[],
        row,
      }
    }
    this.#shapeOfNode = shapesOfNodes(db, this.shapes.length - 1)
  }

  /** Above every node. */
  get nodeLimit(): number {
    return this.#shapeOfNode.length
  }

  shapeOf(node: number): number {
    // Catches ids outside the list, gaps marked 0, and nodes whose shape is not in the file.
    const id = this.#shapeOfNode[node]
    if (!id || !this.shapes[id]) throw new Error(`Missing SQL row ${node}`)
    return id
  }

  /** The value of a node; `place` is the settlement that derived fields are taken from. */
  read(id: number, place?: object, depth = 0): unknown {
    // Also ends the walk through a node that contains itself, which would otherwise never stop.
    if (depth > DEEPEST_LEVEL) throw new Error('Invalid SQL nesting')
    const shape = this.shapes[this.shapeOf(id)] as Shape
    const row = this.#row(shape, id)
    const result = shape.kind === 'array' ? [] : {}
    // Skips the node column, and moves on only for fields that have a column. For
    // {"b":1,"a":null,"c":2}, b is read from 1 and c from 2.
    let column = 1
    for (const { name, kind, source } of shape.fields) {
      if (kind === 'null') setMember(result, name, null)
      else if (kind === 'derived') setMember(result, name, derivedValue(source, place))
      else setMember(result, name, this.#value(kind, row[column++] as number, place, depth))
    }
    // A scalar was stored as an object with the single field "value" and is unwrapped here.
    return shape.kind === 'scalar' ? (result as { value: unknown }).value : result
  }

  #value(kind: FieldKind, stored: number, place: object | undefined, depth: number): unknown {
    if (kind === 'node') return this.read(stored, place, depth + 1)
    if (kind === 'boolean') return stored !== 0
    if (kind !== 'string') return stored
    const text = this.texts[stored]
    if (text === undefined) throw new Error('Missing SQL text')
    return text
  }

  #row(shape: Shape, id: number): Column[] {
    const cached = this.#rows.get(id)
    if (cached) return cached
    const row = shape.row.get(id) as unknown as Column[] | undefined
    if (!row) throw new Error(`Missing SQL value ${id}`)
    // Drops the row that was cached first; hits do not renew a row. Cached arrays never leave the
    // class, so results built from them may be changed freely.
    if (this.#rows.size >= MOST_CACHED_ROWS) this.#rows.delete(this.#rows.keys().next().value as number)
    this.#rows.set(id, row)
    return row
  }
}

function derivedValue(source: string | null, place: object | undefined): unknown {
  if (!place) throw new Error('Missing settlement for SQL field')
  // Copies, so that changing a record leaves the settlement untouched.
  if (source === '*') return structuredClone(place)
  if (source === null || !Object.hasOwn(place, source)) throw new Error(`Missing derived SQL field ${source}`)
  return structuredClone((place as Record<string, unknown>)[source])
}

/**
 * Text → id. Few texts are ever looked up (versions, chosen places), so a scan of the pool costs less
 * than a second copy of it as a map.
 */
class TextIds {
  #texts: readonly (string | undefined)[]
  /**
   * Holds hits only: a text that the pool lacks is searched for again each time.
   */
  #known = new Map<string, number>()

  constructor(texts: readonly (string | undefined)[]) {
    this.#texts = texts
  }

  get(text: string): number | undefined {
    const known = this.#known.get(text)
    if (known !== undefined) return known
    // A text's position in the list is its id.
    const id = this.#texts.indexOf(text)
    if (id < 0) return undefined
    this.#known.set(text, id)
    return id
  }
}

/** Shape of every node, 0 for none: compact while the ids are dense, else a sparse list. */
function shapesOfNodes(db: DatabaseSync, largestShape: number): ArrayLike<number | undefined> {
  const { largest, count } = idRange(db, 'value_nodes')
  const shapes = columnById<number>(db, 'value_nodes', 'shape', 0)
  // With 3 nodes, a largest id up to 1,030 still gives a compact array; beyond that the gaps would
  // cost more than they save.
  if (largest > 2 * count + 1024) return shapes
  // Sixteen bits hold shape ids up to 65,535; larger ones need the wider array.
  return largestShape > 65_535 ? new Uint32Array(shapes) : new Uint16Array(shapes)
}
