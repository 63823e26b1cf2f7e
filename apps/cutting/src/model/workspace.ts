import { type CuttingMaterial, type CuttingResult, mergeMaterials } from '@marlox/cutting-core'
import { type CuttingOrder, createOrder } from './order.ts'

export const WORKSPACE_SCHEMA = 3

/** An entry of the list of saved calculations. */
export interface SavedCalculation {
  id: string
  name: string
  savedAt: string
  /** Set by the commit that saves the entry. */
  fingerprint?: string
  /** Only until the end of that commit, which moves it into a snapshot. */
  order?: CuttingOrder
}

export type SavedSnapshot = Required<SavedCalculation>

/** Everything the user works on. */
export interface CuttingWorkspace {
  schemaVersion: typeof WORKSPACE_SCHEMA
  /** Every commit adds one. */
  revision: number
  order: CuttingOrder
  /** Newest first. */
  savedCalculations?: SavedCalculation[]
  /** The entry that the order was last saved as or opened from. */
  activeSavedId?: string
  /** Of the order as of the last commit. */
  orderFingerprint?: string
  /** The session of the tab that may edit. */
  warehouseSession?: string
}

/** A better layout than the order's, until the user has answered whether to take it. */
export interface WaitingOffer {
  result: CuttingResult
  /** The JSON text of the input for which it was found. */
  input: string
}

export function createWorkspace(): CuttingWorkspace {
  return { schemaVersion: WORKSPACE_SCHEMA, revision: 0, order: createOrder() }
}

/**
 * Where screens take the names of materials from. A current result keeps those with which it was calculated: its
 * transfer to the warehouse may have taken the rows that gave them.
 */
export function orderMaterials({ order }: CuttingWorkspace): CuttingMaterial[] {
  const { input, resultInput, dirty } = order
  return mergeMaterials(resultInput && !dirty ? [resultInput, input] : [input])
}
