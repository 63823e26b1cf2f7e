/** By the physical key, so that Ctrl+Z undoes under a Cyrillic layout too. */
export function historyDirectionOf({
  ctrlKey,
  shiftKey,
  code,
}: Pick<KeyboardEvent, 'ctrlKey' | 'shiftKey' | 'code'>): 'undo' | 'redo' | undefined {
  if (!ctrlKey) return undefined
  if (code === 'KeyZ') return shiftKey ? 'redo' : 'undo'
  return code === 'KeyY' ? 'redo' : undefined
}
