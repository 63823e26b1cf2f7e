/** The failure's own message, or the given one when it has none. */
export function failureText(failure: unknown, fallback = 'Не удалось выполнить действие.'): string {
  return (failure instanceof Error && failure.message) || fallback
}
