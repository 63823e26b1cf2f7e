/** Copies the text; where the clipboard refuses, the page's old copy command gets its try. */
export async function copyText(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text)
  } catch {
    copyBySelection(text)
  }
}

function copyBySelection(text: string): void {
  const focused = document.activeElement as HTMLElement | null
  const area = document.createElement('textarea')
  area.value = text
  area.style.position = 'fixed'
  area.style.opacity = '0'
  document.body.append(area)
  try {
    area.select()
    if (!document.execCommand('copy')) throw new Error('Буфер обмена недоступен.')
  } finally {
    area.remove()
    focused?.focus({ preventScroll: true })
  }
}
