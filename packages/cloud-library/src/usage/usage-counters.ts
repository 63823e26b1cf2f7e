/*
 * Checks usage events, stores them in an SQL database and gives back the running totals. An event
 * passes parseUsageEvent before recordUsageEvent writes it, and writing and plain reading share
 * one query for the row with id 1.
 */
import * as z from 'zod/mini'
import type { SqlDatabase } from '../bindings.ts'

/**
 * Lowercasing the id matters because it becomes part of the stored row's id: one UUID sent in both
 * cases must stay one event.
 */
const usageEvent = z.object({ kind: z.enum(['visit', 'calculate']), id: z.uuidv4().check(z.toLowerCase()) })

type CuttingUsageEvent = z.infer<typeof usageEvent>

export interface CuttingUsageTotals {
  visitors: number
  calculations: number
}

const READ_TOTALS = 'SELECT visitors, calculations FROM cutting_usage_totals WHERE id = 1'

export function parseUsageEvent(value: unknown): CuttingUsageEvent | undefined {
  return usageEvent.safeParse(value).data
}

export function readUsageTotals(database: SqlDatabase): Promise<CuttingUsageTotals | null> {
  return database.prepare(READ_TOTALS).first()
}

/** The totals include the event: a trigger of the database counts every row that is new. */
export async function recordUsageEvent(
  database: SqlDatabase,
  { kind, id }: CuttingUsageEvent,
): Promise<CuttingUsageTotals | null> {
  const [, totals] = await database.batch<CuttingUsageTotals>([
    database
      .prepare('INSERT OR IGNORE INTO cutting_usage_events (id, kind) VALUES (?, ?)')
      .bind(`${kind}:${id}`, kind),
    database.prepare(READ_TOTALS),
  ])
  return totals!.results[0] ?? null
}
