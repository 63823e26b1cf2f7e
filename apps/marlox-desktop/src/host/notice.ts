import type { Shell } from '../shell/shell.ts'

/** Tells the user something and waits until it is acknowledged. */
export async function tell(
  shell: Shell,
  type: 'info' | 'warning',
  message: string,
  detail: string,
): Promise<void> {
  await shell.ask({ type, message, detail, buttons: ['OK'], cancel: 0 })
}
