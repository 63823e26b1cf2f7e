const ANSWER_MS = 12_000
const KEPT_ANSWERS = 32

/** Answers by request path, oldest first. */
const answers = new Map<string, Promise<unknown>>()

/**
 * Reads a route of the settlement service and gives an answer of the caller's own.
 * Callers of one path share its request, so `signal` ends only its own caller's wait.
 */
export async function fetchSettlementApi<Answer>(
  route: string,
  accept: (answer: unknown) => answer is Answer,
  useCache = true,
  signal?: AbortSignal,
): Promise<Answer> {
  const path = `/api/settlements/${route}`
  if (!useCache) return requestAnswer(path, accept, 'no-cache', signal)
  signal?.throwIfAborted()
  const answer = (answers.get(path) ?? keepAnswer(path, accept)) as Promise<Answer>
  return structuredClone(await unlessAborted(answer, signal))
}

function keepAnswer<Answer>(path: string, accept: (answer: unknown) => answer is Answer): Promise<Answer> {
  const answer = requestAnswer(path, accept, 'default')
  answers.set(path, answer)
  const [oldest] = answers.keys()
  if (answers.size > KEPT_ANSWERS && oldest !== undefined) answers.delete(oldest)
  answer.catch(() => {
    if (answers.get(path) === answer) answers.delete(path)
  })
  return answer
}

async function requestAnswer<Answer>(
  path: string,
  accept: (answer: unknown) => answer is Answer,
  cache: RequestCache,
  signal?: AbortSignal,
): Promise<Answer> {
  const deadline = new AbortController()
  const timer = setTimeout(
    () => deadline.abort(new Error('Истекло время загрузки справочника. Повторите попытку.')),
    ANSWER_MS,
  )
  const ended = signal ? AbortSignal.any([signal, deadline.signal]) : deadline.signal
  try {
    // What the browser says of a lost connection is nothing for the user.
    const response = await fetch(path, { cache, signal: ended }).catch(() => undefined)
    if (response?.status === 404) throw new Error('Запись отсутствует в выбранной редакции справочника.')
    if (!response?.ok) throw new Error('Не удалось загрузить справочник. Повторите попытку.')
    const answer: unknown = await response.json()
    if (!accept(answer)) throw new Error('Данные справочника повреждены. Повторите попытку.')
    return answer
  } catch (error) {
    // While the body is read the engine reports an abort without its reason.
    throw ended.aborted ? ended.reason : error
  } finally {
    clearTimeout(timer)
  }
}

function unlessAborted<Value>(value: Promise<Value>, signal?: AbortSignal): Promise<Value> {
  if (!signal) return value
  return new Promise((resolve, reject) => {
    const stop = () => reject(signal.reason)
    signal.addEventListener('abort', stop, { once: true })
    value.then(resolve, reject).finally(() => signal.removeEventListener('abort', stop))
  })
}
