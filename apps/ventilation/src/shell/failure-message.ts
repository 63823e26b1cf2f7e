/** The browser and the libraries fail in English: their words follow ours, as the detail. */
export function failureMessage(failure: unknown, fallback: string): string {
  const message = failure instanceof Error ? failure.message : ''
  if (!message) return fallback
  return /[а-яё]/i.test(message) ? message : `${fallback}: ${message}`
}
