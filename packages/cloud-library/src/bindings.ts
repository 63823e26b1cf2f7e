/** What the host of the web site binds to the worker, as far as the library uses it. */
export interface CloudBindings {
  DB?: SqlDatabase
  FILES?: ObjectBucket
}

export interface SqlDatabase {
  prepare(sql: string): SqlStatement
  /** Runs the statements in their order as one transaction: the database has no other kind. */
  batch<Row>(statements: SqlStatement[]): Promise<{ results: Row[] }[]>
}

interface SqlStatement {
  bind(...values: (string | number | null)[]): SqlStatement
  first<Row>(): Promise<Row | null>
  all<Row>(): Promise<{ results: Row[] }>
}

export interface ObjectBucket {
  get(key: string): Promise<{ body: ReadableStream; httpMetadata?: { contentType?: string } } | null>
  /** Gives null, and writes nothing, when `onlyIf` does not hold. A stream must be of a known length. */
  put(key: string, body: ArrayBuffer | ReadableStream, options: PutOptions): Promise<object | null>
  delete(keys: string | string[]): Promise<void>
}

interface PutOptions {
  httpMetadata: { contentType: string }
  customMetadata: Record<string, string>
  onlyIf?: { etagDoesNotMatch: string } | { uploadedBefore: Date }
}

export function cloudDatabase({ DB }: CloudBindings): SqlDatabase {
  if (!DB) throw new Error('The host gives no binding DB')
  return DB
}

export function cloudBucket({ FILES }: CloudBindings): ObjectBucket {
  if (!FILES) throw new Error('The host gives no binding FILES')
  return FILES
}
