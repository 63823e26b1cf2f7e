import type { CuttingDraft } from '@marlox/cutting-core'
import type { TableKind } from '../../model/order.ts'

/** Rows for the next entries that the tables show and the database does not have yet. */
export type NextRows = Pick<CuttingDraft, TableKind>

export function withNextRows<Row extends { id: string }>(stored: Row[], next: Row[]): Row[] {
  const missing = next.filter(({ id }) => stored.every(row => row.id !== id))
  return missing.length > 0 ? [...stored, ...missing] : stored
}
