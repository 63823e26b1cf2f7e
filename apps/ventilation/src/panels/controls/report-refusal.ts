/*
 * Hands the message of a refused action to `notify`; success stays silent.
 */
import type { ActionResult } from '@marlox/ventilation-core'

export function reportRefusal(result: ActionResult, notify: (message: string) => void): void {
  if (!result.ok) notify(result.message)
}
