/** The failure's own message, or the given one when it has none. */
export function failureText(failure: unknown, fallback = 'Не удалось выполнить действие.'): string {
  if (!(failure instanceof Error)) return fallback
  // The database wraps what made it abort.
  const { name } = 'inner' in failure && failure.inner instanceof Error ? failure.inner : failure
  // A page that has met a full disk can't write any more, though there is room again.
  if (name === 'QuotaExceededError')
    return 'На диске не хватает места. Освободите его и откройте калькулятор снова.'
  // The browser ends a transaction that it cannot write without a reason, and in English.
  return (name !== 'AbortError' && failure.message) || fallback
}

export function openingFailureText(failure: unknown): string {
  return `Не удалось открыть локальные данные: ${failureText(failure)}`
}
