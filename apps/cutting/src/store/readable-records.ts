import * as z from 'zod/mini'
import type { CuttingOrder } from '../model/order.ts'
import type { WarehouseCheckout, WarehouseLot } from '../model/warehouse-records.ts'
import {
  type CuttingWorkspace,
  type SavedCalculation,
  type SavedSnapshot,
  type WaitingOffer,
  WORKSPACE_SCHEMA,
} from '../model/workspace.ts'

// What the database gives is told by these to be what the types say. They ask for no more than the page cannot do
// without, since earlier releases have left fields out.

const text = z.string()
const number = z.number()
const amount = z.nullish(number)
const pieces = z.int().check(z.positive())
const time = text.check(z.refine(value => !Number.isNaN(Date.parse(value))))

const stockRow = z.looseObject({
  id: text,
  material: text,
  lengthMm: amount,
  quantity: amount,
  kerfMm: amount,
  trimMm: amount,
  minRemnantMm: amount,
  warehouse: z.optional(
    z.looseObject({
      allocations: z.array(z.looseObject({ lotId: text, quantity: number })),
      sessionId: z.optional(text),
    }),
  ),
})

const partRow = z.looseObject({
  id: text,
  lengthMm: amount,
  quantity: amount,
  material: text,
  description: text,
})

const draft = z.looseObject({
  stocks: z.array(stockRow),
  parts: z.array(partRow),
  stockBuffer: text,
  partBuffer: text,
})

const inputPart = z.looseObject({
  id: text,
  label: text,
  materialId: text,
  lengthMm: number,
  quantity: number,
})

const input = z.looseObject({
  materials: z.array(z.looseObject({ id: text, name: text })),
  stocks: z.array(z.looseObject({ id: text, materialId: text })),
  parts: z.array(inputPart),
})

const placedPart = z.looseObject({
  instanceId: text,
  partId: text,
  label: text,
  lengthMm: number,
  startMm: number,
  endMm: number,
  cutAfterMm: number,
  copies: z.optional(number),
})

const board = z.looseObject({
  id: text,
  number,
  stock: z.looseObject({
    id: text,
    label: text,
    materialId: text,
    lengthMm: number,
    kerfMm: number,
    trimMm: number,
  }),
  parts: z.array(placedPart),
  remnantMm: number,
  copies: z.optional(number),
  physicalParts: z.optional(z.array(z.array(placedPart))),
})

const result = z.looseObject({
  boards: z.array(board),
  unmet: z.array(inputPart),
  summary: z.looseObject({ boardCount: number }),
})

const order = z.looseObject({
  name: text,
  draft,
  input,
  boards: z.array(board),
  result: z.optional(result),
  calculationId: z.optional(text),
  resultInput: z.optional(input),
  resultDraft: z.optional(draft),
})

const savedEntry = z.looseObject({ id: text, name: text, savedAt: time })

const workspace = z.looseObject({
  schemaVersion: z.literal(WORKSPACE_SCHEMA),
  revision: number,
  order,
  savedCalculations: z.optional(z.array(savedEntry)),
})

const snapshot = z.extend(savedEntry, { order })

const lot = z.looseObject({
  id: text,
  material: text,
  lengthMm: number,
  kerfMm: number,
  trimMm: number,
  minRemnantMm: number,
  quantity: pieces,
  sourceBoardRange: z.optional(z.looseObject({ baseId: text, count: number })),
})

const checkout = z.looseObject({ id: text, lotId: text, rowId: text, sessionId: text, quantity: pieces })

function guard<Stored>(schema: z.ZodMiniType): (value: unknown) => value is Stored {
  return (value): value is Stored => schema.safeParse(value).success
}

/** Enough of a workspace of any release for its saved calculations to be moved out of it. */
export const hasSavedList = guard<CuttingWorkspace>(
  z.looseObject({ savedCalculations: z.optional(z.array(z.unknown())) }),
)
export const isSavedEntry = guard<SavedCalculation>(savedEntry)
export const isReadableOrder = guard<CuttingOrder>(order)
export const isReadableWorkspace = guard<CuttingWorkspace>(workspace)
export const isReadableOffer = guard<WaitingOffer>(z.looseObject({ result, input: text }))
export const isReadableSnapshot = guard<SavedSnapshot>(snapshot)
export const isReadableLot = guard<WarehouseLot>(lot)
export const isReadableCheckout = guard<WarehouseCheckout>(checkout)
