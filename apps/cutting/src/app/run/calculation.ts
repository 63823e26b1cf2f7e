import {
  type CuttingInput,
  type CuttingResult,
  compareResults,
  type SearchProgress,
} from '@marlox/cutting-core'
import { failureText } from '../../model/failure-text.ts'
import { applyResult, type CuttingOrder } from '../../model/order.ts'
import { isCountedPart } from '../../model/short-parts.ts'
import type { CuttingWorkspace } from '../../model/workspace.ts'
import type { CuttingReply, CuttingRequest } from '../../optimiser/cutting-messages.ts'
import { prepareCalculationInput } from '../../warehouse/calculation-input.ts'
import { Observable } from '../observable.ts'
import type { OrderForm } from '../workspace/order-form.ts'
import type { WorkspaceEditor } from '../workspace/workspace-editor.ts'
import { adoptSearchOutcome, emptyResult, initialProgress } from './run-records.ts'

const CHANGED_DURING_SEARCH = 'Исходные данные изменились во время поиска. Запустите расчёт ещё раз.'
const CHANGED_SINCE_SEARCH = 'Исходные данные изменились. Запустите расчёт ещё раз.'

interface CalculationRun {
  id: string
  /** The JSON text of what was sent. */
  input: string
  worker: Worker
  quick?: CuttingResult
}

/** A layout offered in place of the quick one, which stays in the order until the offer is applied. */
export interface SearchOffer {
  kind: 'paused' | 'completed'
  current: CuttingResult
  result: CuttingResult
  input: string
}

interface CalculationState {
  /** Present from the start of a worker to its end, also while it is paused. */
  progress?: SearchProgress
  /** A pause was asked for and its answer has not come. */
  pausing: boolean
  offer?: SearchOffer
}

function isInputOf(workspace: CuttingWorkspace, input: string): boolean {
  try {
    return JSON.stringify(prepareCalculationInput(workspace)) === input
  } catch {
    return false
  }
}

/** The calculation of the current order: its checks, its worker, and what becomes of the layouts found. */
export class Calculation extends Observable<CalculationState> {
  readonly #editor: WorkspaceEditor
  readonly #form: OrderForm
  readonly #takeWorker: () => Worker
  #starting = false
  #run: CalculationRun | undefined

  constructor(editor: WorkspaceEditor, form: OrderForm, takeWorker: () => Worker) {
    super({ pausing: false })
    this.#editor = editor
    this.#form = form
    this.#takeWorker = takeWorker
  }

  get requestId(): string | undefined {
    return this.#run?.id
  }

  /** Ends once the worker has the input, or the order its empty result. */
  async runCalculation(): Promise<void> {
    if (!this.#editor.session) throw new Error('Редактирование занято другой вкладкой.')
    if (this.#starting || this.#run) throw new Error('Расчёт уже выполняется.')
    if (this.state.offer) throw new Error('Сначала примените найденный раскрой или оставьте быстрый.')
    this.#starting = true
    try {
      const input = await this.#checkedInput()
      if (input.parts.length > 0) this.#search(input)
      else
        await this.#write(JSON.stringify(input), CHANGED_SINCE_SEARCH, order =>
          applyResult(order, emptyResult()),
        )
    } finally {
      this.#starting = false
    }
  }

  pause(): void {
    if (!this.#run) return
    this.set({ pausing: true })
    this.#post({ type: 'pause', requestId: this.#run.id })
  }

  /** Keeps the quick layout; a paused search goes on. */
  declineOffer(): void {
    if (this.#run && this.state.offer?.kind === 'paused')
      this.#post({ type: 'resume', requestId: this.#run.id })
    else void this.#editor.keepOffer()
    this.set({ pausing: false, offer: undefined })
  }

  /**
   * Makes an offer again that was not answered when the page was left, if it still suits the order. Boards whose
   * offcuts are in the warehouse have been cut.
   */
  async restoreOffer(): Promise<void> {
    const offer = await this.#editor.store.readOffer()
    if (!offer) return
    const workspace = await this.#editor.loadSettled()
    if (this.#starting || this.#run || this.state.offer) return
    const { result: current, transferredAt } = workspace.order
    const isBetter = current && !transferredAt && compareResults(offer.result, current) < 0
    if (isBetter && isInputOf(workspace, offer.input))
      this.set({ offer: { kind: 'completed', current, ...offer } })
    else await this.#editor.keepOffer()
  }

  /** When the layout cannot be written, the offer and a paused worker stay. */
  async applySearchResult(): Promise<void> {
    const { offer } = this.state
    if (!offer) return
    await this.#write(offer.input, CHANGED_SINCE_SEARCH, order => applyResult(order, offer.result))
    void this.#editor.keepOffer()
    this.abandon()
  }

  abandon(): void {
    if (this.#run) this.#end(this.#run)
    this.set({ offer: undefined })
  }

  async #checkedInput(): Promise<CuttingInput> {
    const workspace = await this.#editor.loadSettled()
    this.#form.commitPartIds(workspace.order.draft.parts.filter(isCountedPart).map(part => part.id))
    this.#editor.adoptWorkspace(workspace)
    if (!this.#form.reportValidity()) throw new Error('Исправьте выделенные поля перед расчётом.')
    // Preparing refreshes the order, and the page must show no order but the stored one.
    return prepareCalculationInput({ ...workspace, order: { ...workspace.order } })
  }

  #search(input: CuttingInput): void {
    const run: CalculationRun = {
      id: crypto.randomUUID(),
      input: JSON.stringify(input),
      worker: this.#takeWorker(),
    }
    this.#run = run
    this.set({ progress: initialProgress(input), pausing: false, offer: undefined })
    // A worker whose script does not load gives an event without a message.
    run.worker.onerror = event =>
      this.#fail(run, `Ошибка расчётного модуля: ${event.message || 'не удалось загрузить'}`)
    run.worker.onmessage = ({ data }: MessageEvent<CuttingReply>) => {
      if (this.#run === run && data.requestId === run.id) this.#receive(run, data)
    }
    this.#post({ type: 'calculate', requestId: run.id, input })
  }

  #receive(run: CalculationRun, reply: CuttingReply): void {
    switch (reply.type) {
      case 'progress':
        this.set({ progress: reply.progress })
        break
      case 'error':
        this.#fail(run, reply.message || 'Не удалось выполнить расчёт.')
        break
      case 'quick-result':
        run.quick = reply.result
        this.#write(run.input, CHANGED_DURING_SEARCH, order => applyResult(order, reply.result)).catch(
          failure => {
            this.#editor.showMessage(failureText(failure))
            this.#end(run)
          },
        )
        break
      case 'paused':
        if (run.quick) this.#offer(run, run.quick, reply.result, 'paused')
        break
      case 'completed':
        this.#complete(run, reply.result)
    }
  }

  #complete(run: CalculationRun, result: CuttingResult): void {
    if (!run.quick)
      this.#editor.showMessage('Быстрый вариант раскроя не был получен. Запустите расчёт ещё раз.')
    else if (compareResults(result, run.quick) < 0) this.#offer(run, run.quick, result, 'completed')
    else {
      this.#write(run.input, CHANGED_DURING_SEARCH, order => {
        if (order.result) order.result = adoptSearchOutcome(order.result, result)
      }).catch(failure => this.#editor.showMessage(failureText(failure)))
    }
    this.#end(run)
  }

  #offer(
    run: CalculationRun,
    current: CuttingResult,
    result: CuttingResult,
    kind: SearchOffer['kind'],
  ): void {
    const { input } = run
    this.set({ offer: { kind, current, result, input }, pausing: false })
    if (compareResults(result, current) < 0) void this.#editor.keepOffer({ result, input })
  }

  /** Writes into the stored order only while that still gives exactly the input that was calculated. */
  #write(input: string, refusal: string, write: (order: CuttingOrder) => void): Promise<void> {
    return this.#editor.commitWorkspace(workspace => {
      if (JSON.stringify(prepareCalculationInput(workspace)) !== input) throw new Error(refusal)
      write(workspace.order)
    })
  }

  #post(request: CuttingRequest): void {
    this.#run?.worker.postMessage(request)
  }

  #fail(run: CalculationRun, message: string): void {
    if (this.#run === run) this.#editor.showMessage(message)
    this.#end(run)
  }

  #end(run: CalculationRun): void {
    run.worker.terminate()
    if (this.#run !== run) return
    this.#run = undefined
    this.set({ progress: undefined, pausing: false })
  }
}
