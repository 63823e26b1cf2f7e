import type { ReferenceSource, SectionId, SectionStatus } from '@marlox/climate-selector'
import { DOCUMENT_LINKS } from '@marlox/reference-assets/document-links'
import { formatUpTo, MISSING_VALUE } from '@marlox/ui'

export const SECTION_TITLES: Record<SectionId, string> = {
  climate: 'Климат',
  seismic: 'Сейсмичность',
  snow: 'Снег',
  wind: 'Ветер',
  ice: 'Гололёд',
  moisture: 'Зона влажности',
  light: 'Световой климат',
  freezing: 'Промерзание грунта',
  road: 'Дорожный климат',
  geology: 'Геологические процессы',
}

/** The cards of the main screen. */
export const CARD_ORDER: readonly SectionId[] = [
  'climate',
  'snow',
  'wind',
  'moisture',
  'ice',
  'seismic',
  'light',
  'freezing',
  'road',
  'geology',
]

export const STATUS_LABELS: Record<SectionStatus, string> = {
  available: 'Доступно',
  ambiguous: 'Требует уточнения',
  missing: 'Нет данных',
  'not-applicable': 'Неприменимо',
}

export const METHOD_LABELS: Record<ReferenceSource['method'], string> = {
  table: 'Нормативная таблица',
  map: 'Оцифрованная карта',
  calculation: 'Расчётные данные',
  overview: 'Обзорная карта',
  gazetteer: 'Географические данные',
}

export function sourceTitle({ id, title }: ReferenceSource): string {
  return id === 'seismic-map' ? 'Оцифрованные карты' : title
}

/** Address of the document behind a source; none when the data give no web address. */
export function sourceLink({ id, url }: ReferenceSource): string | undefined {
  if (Object.hasOwn(DOCUMENT_LINKS, id)) return `/reference/settlements/${DOCUMENT_LINKS[id]}`
  return /^https?:$/.test(URL.parse(url)?.protocol ?? '') ? url : undefined
}

export function formatReferenceValue(value: number | string | null | undefined): string {
  return typeof value === 'number' ? formatUpTo(value, 2) : (value ?? MISSING_VALUE)
}

/** Keeps a norm's name, a table's number, a symbol and a figure with its sign and unit on one line. */
export function unbroken(text: string): string {
  return text
    .replace(/(?<=СП|СНиП|≤|·|[Тт]аблиц[аеы]|карт[аеы]|картой) (?=[+\d]|К\.\d)/g, '\u00a0')
    .replace(/(?<=\d) (?=°C|%|(?:км|мм|м|кПа)(?!\p{L}))| (?=·|(?:Sg|w₀|b)$)/gu, '\u00a0')
}
