/** A timer that is late by this much has not waited for a busy page, but for the machine. */
const SLEEP_MS = 5_000

/** How to talk to one kind of background worker. */
export interface WorkerProtocol<Question, Reply> {
  start(): Worker
  /** The message for a question; `id` counts the client's requests from 1. */
  message(question: Question, id: number): unknown
  /** Whether a message of the worker is the reply to this request. All others are ignored. */
  answers(reply: Reply, id: number, question: Question): boolean
  /** Messages for a worker started ahead, whose replies nobody awaits: its first runs are its slowest. */
  practice?(question: Question): unknown[]
  /** The worker drops a replaced request by itself, so it is not ended for that. */
  interruptible?: boolean
  /** Without a reply in this time the worker is ended and the request fails with the text. */
  deadline?: { ms: number; text: string }
  texts: {
    /** For the `AbortError` of a request that a newer one replaced or that was cancelled. */
    replaced: string
    crashed: string
    /** For a message that cannot be read; `crashed` when not given. */
    unreadable?: string
    /** For a worker that cannot be started or a request that cannot be posted. */
    unavailable(cause: unknown): string
  }
}

interface PendingRequest<Reply> {
  answers(reply: Reply): boolean
  resolve(reply: Reply): void
  reject(failure: Error): void
}

/** Asks a background worker one thing at a time: the latest request wins. An idle worker is used again. */
export class WorkerClient<Question, Reply> {
  readonly #protocol: WorkerProtocol<Question, Reply>
  #worker?: Worker
  #pending?: PendingRequest<Reply>
  #deadline?: ReturnType<typeof setTimeout>
  #lastId = 0

  constructor(protocol: WorkerProtocol<Question, Reply>) {
    this.#protocol = protocol
  }

  /** Starts the worker ahead of its first request, and lets it practise on a question like the one to come. */
  prepare(question?: Question): void {
    if (this.#worker) return
    try {
      this.#worker = this.#start()
      if (question === undefined) return
      for (const message of this.#protocol.practice?.(question) ?? []) this.#worker.postMessage(message)
    } catch {
      // The request meets the same failure and tells it.
    }
  }

  /** `onPosted` is called once the question has really gone to the worker. */
  request(question: Question, onPosted?: () => void): Promise<Reply> {
    this.cancel()
    const { message, answers, deadline, texts } = this.#protocol
    const id = ++this.#lastId
    return new Promise((resolve, reject) => {
      this.#pending = { answers: reply => answers(reply, id, question), resolve, reject }
      try {
        this.#worker ??= this.#start()
        this.#worker.postMessage(message(question, id))
      } catch (cause) {
        return this.close(new Error(texts.unavailable(cause), { cause }))
      }
      if (deadline) this.#endAfter(deadline)
      onPosted?.()
    })
  }

  /** Gives up the open request, if there is one. */
  cancel(): void {
    if (!this.#pending) return
    if (this.#protocol.interruptible) this.#takePending()?.reject(this.#replaced())
    else this.close()
  }

  /** Ends the worker, and an open request with the reason. The next request starts a new worker. */
  close(reason: Error = this.#replaced()): void {
    this.#takePending()?.reject(reason)
    this.#worker?.terminate()
    this.#worker = undefined
  }

  #start(): Worker {
    const { start, texts } = this.#protocol
    const worker = start()
    const fail = (text: string) => {
      if (worker === this.#worker) this.close(new Error(text))
    }
    worker.onmessage = ({ data }: MessageEvent<Reply>) => {
      if (worker === this.#worker && data && this.#pending?.answers(data)) this.#takePending()?.resolve(data)
    }
    worker.onerror = () => fail(texts.crashed)
    worker.onmessageerror = () => fail(texts.unreadable ?? texts.crashed)
    return worker
  }

  /** A machine that wakes from sleep rings every timer at once, though the worker has slept as well: it starts anew. */
  #endAfter(deadline: { ms: number; text: string }): void {
    const latest = performance.now() + deadline.ms + SLEEP_MS
    this.#deadline = setTimeout(() => {
      if (performance.now() > latest) this.#endAfter(deadline)
      else this.close(new Error(deadline.text))
    }, deadline.ms)
  }

  #takePending(): PendingRequest<Reply> | undefined {
    const pending = this.#pending
    this.#pending = undefined
    clearTimeout(this.#deadline)
    return pending
  }

  #replaced(): Error {
    return new DOMException(this.#protocol.texts.replaced, 'AbortError')
  }
}
