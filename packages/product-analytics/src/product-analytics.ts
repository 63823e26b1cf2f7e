import type { AccessSettings } from '@marlox/product-shell/desktop-bridge'
import { isDesktopPage } from '@marlox/product-shell/desktop-page'
import {
  type AnalyticsSession,
  AnalyticsStorage,
  inSession,
  type LooseEvent,
  WINDOW_MS,
} from './analytics-storage.ts'
import { publicCounters, sendStatistics } from './collector.ts'
import { canonicalLanguage } from './language.ts'
import { statisticsEndpoint } from './statistics-endpoint.ts'
import { VisibleTime } from './visible-time.ts'
import type { PublicCounters, StatisticsKind, StatisticsProduct } from './wire.ts'

interface AnalyticsOptions {
  product: StatisticsProduct
  /** Address of the collector; `/stat` on every page of the suite. */
  endpoint: string
  /** The current interface language, where it is not the `lang` of the page. */
  language?: () => string
}

const TICK_MS = 5_000
/** How long a visible page reports progress. */
const PROGRESS_MS = 25_000
const FLUSHED_BATCHES = 4
const ACTIVITY_EVENTS = ['pointerdown', 'keydown', 'scroll', 'touchstart'] as const

/** Records the use of one product on this page and sends it, on the desktop only while the user permits it. */
export class ProductAnalytics {
  readonly endpoint: string | null
  readonly #options: AnalyticsOptions
  readonly #storage = new AnalyticsStorage()
  readonly #tab = crypto.randomUUID()
  readonly #visible = new VisibleTime()
  readonly #listeners = new Set<() => void>()
  #sequence = 0
  #started = false
  #cached?: AnalyticsSession
  #observedLanguage = ''
  #lastActivitySent = 0
  flushing = false
  #failures = 0
  #nextAttempt = 0
  #interval?: ReturnType<typeof setInterval>
  #observer?: MutationObserver

  #desktopDisabled = false
  #desktopAccessKnown = false
  #desktopGeneration = 0
  /** The permission for which the store is being emptied. */
  #clearingFor?: boolean

  constructor(options: AnalyticsOptions) {
    this.#options = options
    this.endpoint = statisticsEndpoint(options.endpoint, location.href)
    if (this.endpoint && isDesktopPage()) this.#followPermission()
  }

  /** Begins to record; the visit is the first event. */
  start(): this {
    if (this.#started || !this.endpoint || !document.documentElement || this.#desktopDisabled) return this
    this.#started = true
    this.#observedLanguage = this.#lang()
    this.#openStretch()
    void this.#emit('visit')
    for (const name of ACTIVITY_EVENTS) window.addEventListener(name, this.#activity, { passive: true })
    document.addEventListener('visibilitychange', this.#visibility)
    window.addEventListener('pagehide', this.#leave)
    window.addEventListener('pageshow', this.#pageshow)
    window.addEventListener('online', this.#online)
    this.#observer = new MutationObserver(this.#languageChange)
    this.#observer.observe(document.documentElement, { attributeFilter: ['lang'] })
    this.#interval = setInterval(this.#tick, TICK_MS)
    return this
  }

  /** The user started a calculation. */
  calculate(): void {
    void this.start().#emit('calculate')
  }

  /** The user edited a layer. */
  layerSelected(): void {
    void this.start().#emit('layer')
  }

  /** The user changed a parameter or made a choice. */
  parameterChanged(): void {
    void this.start().#emit('parameter')
  }

  /** Calls a listener after each delivered batch, until the returned function is called. */
  subscribe(listener: () => void): () => void {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  async counters(): Promise<PublicCounters> {
    if (!this.endpoint || this.#desktopDisabled) throw new Error('Statistics disabled')
    return publicCounters(this.endpoint, this.#options.product)
  }

  /** Ends the recording; a later permission of the user still begins it anew. */
  dispose(closeStorage = true): void {
    clearInterval(this.#interval)
    this.#observer?.disconnect()
    for (const name of ACTIVITY_EVENTS) window.removeEventListener(name, this.#activity)
    document.removeEventListener('visibilitychange', this.#visibility)
    window.removeEventListener('pagehide', this.#leave)
    window.removeEventListener('pageshow', this.#pageshow)
    window.removeEventListener('online', this.#online)
    this.#started = false
    if (closeStorage) this.#storage.close().catch(() => {})
  }

  #lang(): string {
    const language = this.#options.language?.() || document.documentElement.getAttribute('lang') || 'ru'
    return canonicalLanguage(language) ?? 'ru'
  }

  #message(kind: StatisticsKind): LooseEvent {
    const now = Date.now()
    return {
      id: crypto.randomUUID(),
      tab: this.#tab,
      sequence: ++this.#sequence,
      product: this.#options.product,
      kind,
      at: now,
      language: this.#lang(),
      ...this.#visible.report(now),
    }
  }

  async #emit(kind: StatisticsKind): Promise<void> {
    if (!this.endpoint || this.#desktopDisabled) return
    const isPermitted = this.#permission()
    try {
      const recorded = await this.#storage.enqueue(this.#message(kind))
      if (!isPermitted()) return
      if (recorded) this.#enterSession(recorded.session)
    } catch {
      return
    }
    await this.#flush()
  }

  #enterSession(session: AnalyticsSession): void {
    if (this.#cached && this.#cached.id !== session.id) this.#visible.beginSession(session.startedAt)
    this.#cached = session
  }

  /** Sends what waits in the store; after a failure not before some time has passed. */
  async #flush(): Promise<void> {
    if (!this.endpoint || this.#desktopDisabled || this.flushing || Date.now() < this.#nextAttempt) return
    const isPermitted = this.#permission()
    this.flushing = true
    try {
      for (let batch = 0; batch < FLUSHED_BATCHES && isPermitted(); batch++) {
        const events = await this.#storage.pending()
        if (!events.length || !isPermitted()) break
        const settled = await sendStatistics(this.endpoint, events, expired =>
          this.#storage.forgetExpired(expired),
        )
        if (!settled.length) throw new Error('Events not acknowledged')
        await this.#storage.acknowledge(settled)
        this.#failures = 0
        this.#nextAttempt = 0
        for (const listener of this.#listeners) listener()
      }
    } catch {
      this.#failures++
      this.#nextAttempt = Date.now() + Math.min(60_000, 1_000 * 2 ** Math.min(this.#failures, 6))
    } finally {
      this.flushing = false
    }
  }

  #openStretch(): void {
    this.#visible.start = document.visibilityState === 'visible' ? Date.now() : undefined
  }

  readonly #leave = (): void => {
    const session = this.#cached
    if (!this.endpoint || this.#desktopDisabled || !session) return
    if (Date.now() - session.startedAt >= WINDOW_MS) return
    const event = inSession(this.#message('leave'), session)
    // The page may be gone before the store has it, or before the answer comes: the collector counts it once.
    this.#storage.storePrepared(event).catch(() => {})
    sendStatistics(this.endpoint, [event]).catch(() => {})
  }

  readonly #activity = (): void => {
    const now = Date.now()
    if (document.visibilityState !== 'visible' || now - this.#lastActivitySent < TICK_MS) return
    this.#lastActivitySent = now
    void this.#emit('activity')
  }

  readonly #visibility = (): void => {
    if (document.visibilityState === 'visible') {
      this.#openStretch()
      void this.#emit('activity')
    } else {
      this.#visible.hide(Date.now())
      void this.#emit('progress')
    }
  }

  readonly #pageshow = (event: PageTransitionEvent): void => {
    if (!event.persisted) return
    this.#openStretch()
    void this.#emit('visit')
  }

  readonly #online = (): void => {
    this.#nextAttempt = 0
    void this.#flush()
  }

  readonly #languageChange = (): void => {
    const language = this.#lang()
    if (language === this.#observedLanguage) return
    this.#observedLanguage = language
    void this.#emit('language')
  }

  readonly #tick = (): void => {
    const { start } = this.#visible
    if (start !== undefined && Date.now() - start <= PROGRESS_MS) void this.#emit('progress')
    else void this.#flush()
  }

  /** Tells later whether the permission of this moment has held without a break. */
  #permission(): () => boolean {
    const generation = this.#desktopGeneration
    return () => !this.#desktopDisabled && generation === this.#desktopGeneration
  }

  /** Stays off until the program reports the user's permission. */
  #followPermission(): void {
    this.#desktopDisabled = true
    const bridge = globalThis.marloxDesktop ?? (window.parent as typeof globalThis & Window).marloxDesktop
    if (!bridge) return
    bridge.onAccess(report => this.#obey(report))
    bridge.access().then(
      report => {
        // A change reported meanwhile is newer than this answer.
        if (!this.#desktopAccessKnown) void this.#obey(report)
      },
      () => {},
    )
  }

  /** Follows the latest report; except for a first permission, the store begins empty after each change. */
  async #obey({ updatesStatistics: permitted }: AccessSettings): Promise<void> {
    if (!this.#desktopAccessKnown && permitted) {
      this.#desktopAccessKnown = true
      this.#desktopDisabled = false
      this.start()
      return
    }
    if (this.#desktopAccessKnown && permitted === (this.#clearingFor ?? !this.#desktopDisabled)) return
    this.#desktopAccessKnown = true
    this.#desktopDisabled = true
    this.#clearingFor = permitted
    const generation = ++this.#desktopGeneration
    this.dispose(false)
    this.#cached = undefined
    this.#visible.clear()
    const cleared = await this.#storage.clear().then(
      () => true,
      () => false,
    )
    if (generation !== this.#desktopGeneration) return
    this.#clearingFor = undefined
    this.#desktopDisabled = !(cleared && permitted)
    if (!this.#desktopDisabled) this.start()
  }
}

const instances = new Map<string, ProductAnalytics>()

/** The page's one client for a product and endpoint, or nothing where statistics can't be sent. */
export function analyticsFor(options: AnalyticsOptions): ProductAnalytics | undefined {
  // Asked before a client is made: an unencrypted page cannot even draw the client's id.
  if (!globalThis.document || !statisticsEndpoint(options.endpoint, location.href)) return undefined
  const key = `${options.product}:${options.endpoint}`
  const known = instances.get(key)
  if (known) return known
  const created = new ProductAnalytics(options)
  instances.set(key, created)
  return created
}
