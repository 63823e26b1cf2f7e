/** A refused action has changed nothing; its message is for the user. */
export type ActionResult = { ok: true } | { ok: false; message: string }

export const ACCEPTED: ActionResult = { ok: true }

export function refused(message: string): ActionResult {
  return { ok: false, message }
}
