export function jsonAnswer(value: unknown, status = 200): Response {
  return Response.json(value, { status, headers: { 'cache-control': 'no-store' } })
}

export function errorAnswer(status: number, error: string): Response {
  return jsonAnswer({ error }, status)
}
