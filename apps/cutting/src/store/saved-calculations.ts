import { type CuttingOrder, nameOrder } from '../model/order.ts'
import type { CuttingWorkspace, SavedCalculation, SavedSnapshot } from '../model/workspace.ts'

export const MAX_NAME_LENGTH = 120
export const SAVED_NOT_FOUND = 'Сохранённый расчёт не найден.'

export function hasPartLength(order: CuttingOrder): boolean {
  return order.draft.parts.some(row => (row.lengthMm ?? 0) > 0)
}

export function saveCalculation(workspace: CuttingWorkspace, typedName: string): SavedCalculation {
  const name = typedName.trim()
  if (name === '' || name.length > MAX_NAME_LENGTH) throw new Error('Введите название от 1 до 120 символов.')
  if (!hasPartLength(workspace.order)) throw new Error('Введите длину хотя бы одной детали.')
  nameOrder(workspace.order, name)
  const entry = {
    id: crypto.randomUUID(),
    name,
    savedAt: new Date().toISOString(),
    order: structuredClone(workspace.order),
  }
  workspace.savedCalculations = [entry, ...(workspace.savedCalculations ?? [])]
  workspace.activeSavedId = entry.id
  return entry
}

/** A saved calculation reserves nothing: its warehouse rows come back unclaimed. */
export function openSavedCalculation(
  workspace: CuttingWorkspace,
  id: string,
  snapshot?: SavedSnapshot,
): void {
  const entry = workspace.savedCalculations?.find(saved => saved.id === id)
  const source = snapshot ?? entry
  if (!entry || !source?.order || source.id !== id) throw new Error(SAVED_NOT_FOUND)
  workspace.order = structuredClone(source.order)
  for (const row of workspace.order.draft.stocks) delete row.warehouse?.sessionId
  workspace.orderFingerprint = source.fingerprint
  workspace.activeSavedId = id
}

export function deleteSavedCalculation(workspace: CuttingWorkspace, id: string): void {
  workspace.savedCalculations = (workspace.savedCalculations ?? []).filter(entry => entry.id !== id)
  if (workspace.activeSavedId === id) delete workspace.activeSavedId
}

/** Whether the order is unchanged since it was saved as, or opened from, the active entry. */
export function isActiveSavedCurrent(workspace: CuttingWorkspace): boolean {
  const entry = workspace.savedCalculations?.find(saved => saved.id === workspace.activeSavedId)
  if (entry?.order) return JSON.stringify(entry.order) === JSON.stringify(workspace.order)
  return !!entry?.fingerprint && entry.fingerprint === workspace.orderFingerprint
}
