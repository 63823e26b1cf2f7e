/** What the pages and the maker's statistics service say to each other; the host lets nothing else through. */

export const STATISTICS_PRODUCTS = [
  'home',
  'heat-loss',
  'cutting',
  'underfloor-heating',
  'settlement-reference',
] as const
export type StatisticsProduct = (typeof STATISTICS_PRODUCTS)[number]

const STATISTICS_KINDS = [
  'visit',
  'activity',
  'language',
  'progress',
  'leave',
  'calculate',
  'layer',
  'parameter',
] as const
export type StatisticsKind = (typeof STATISTICS_KINDS)[number]

/** The most events in one batch. */
export const BATCH_EVENTS = 16

/** One usage event; times are in milliseconds since 1970. */
export interface StatisticsEvent {
  id: string
  session: string
  tab: string
  sequence: number
  product: StatisticsProduct
  kind: StatisticsKind
  at: number
  startedAt: number
  activityAt: number
  language: string
  /** The periods in which the page was visible. */
  visible: [from: number, to: number][]
  visibilityComplete?: boolean
}

export interface StatisticsBatch {
  events: StatisticsEvent[]
}

export interface StatisticsResults {
  results: { id: string; status: 'accepted' | 'duplicate' | 'expired' | 'invalid' }[]
}

/** What everybody may see of one product. */
export interface PublicCounters {
  visits: number
  actions: number
}

type Rule = (value: unknown) => boolean

const identity: Rule = value => typeof value === 'string' && /^[0-9A-Fa-f-]{36}$/.test(value)
const whole: Rule = value => Number.isSafeInteger(value) && (value as number) >= 0
const oneOf =
  (names: readonly string[]): Rule =>
  value =>
    names.includes(value as string)
const language: Rule = value =>
  typeof value === 'string' && value.length <= 63 && /^[A-Za-z]{2,8}(-[A-Za-z0-9]{1,8})*$/.test(value)
const period: Rule = value => Array.isArray(value) && value.length === 2 && value.every(whole)

const EVENT_RULES: Record<keyof StatisticsEvent, Rule> = {
  id: identity,
  session: identity,
  tab: identity,
  sequence: value => whole(value) && (value as number) <= 2_000_000_000,
  product: oneOf(STATISTICS_PRODUCTS),
  kind: oneOf(STATISTICS_KINDS),
  at: whole,
  startedAt: whole,
  activityAt: whole,
  language,
  visible: value => Array.isArray(value) && value.length <= 64 && value.every(period),
  visibilityComplete: value => value === undefined || typeof value === 'boolean',
}

/** A received batch, checked field by field and written anew, so that nothing unseen travels with it. */
export function statisticsBody(text: string): string {
  const batch: unknown = JSON.parse(text)
  if (!isBatch(batch)) throw new Error('Invalid statistics batch')
  if (!batch.events.every(isStatisticsEvent)) throw new Error('Invalid statistics event')
  return JSON.stringify(batch)
}

function isBatch(value: unknown): value is { events: unknown[] } {
  if (!isRecord(value) || Object.keys(value).some(key => key !== 'events')) return false
  return Array.isArray(value.events) && value.events.length <= BATCH_EVENTS
}

function isStatisticsEvent(value: unknown): value is StatisticsEvent {
  return (
    isRecord(value) &&
    Object.keys(value).every(key => Object.hasOwn(EVENT_RULES, key)) &&
    Object.entries(EVENT_RULES).every(([key, holds]) => holds(value[key]))
  )
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
