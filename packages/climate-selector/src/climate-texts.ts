import type { ClimateProfile } from './types.ts'

/** A climate as a calculator keeps it: the user may have changed it or entered one of their own. */
interface ClimateOrigin extends Partial<Pick<ClimateProfile, 'id' | 'sourceKind'>> {
  manual?: boolean
}

/** The source of a climate that the user entered. Stored with it. */
export const OWN_CLIMATE_SOURCE = 'Пользовательские климатические данные'

/** Corrections of a place's climate leave it that of the place: only the source tells one of the user's own. */
export function isOwnClimate({ source }: { source: string }): boolean {
  return source === OWN_CLIMATE_SOURCE
}

const QUALITY_FLAG_TEXTS: Readonly<Record<string, string>> = {
  'sparse-controls': 'Мало близких контрольных пунктов СП',
  mountain: 'Горная местность: местные условия могут отличаться',
  'coastal-grid': 'Прибрежная сетка: использованы доступные сухопутные ячейки',
  'correction-invalid': 'Поправки не применены: требуется проверка',
}

/** What is to be known about the quality of a climate, in words. */
export function climateQualityNote({ qualityFlags = [] }: { qualityFlags?: readonly string[] }): string {
  return qualityFlags
    .map(flag => (Object.hasOwn(QUALITY_FLAG_TEXTS, flag) ? QUALITY_FLAG_TEXTS[flag] : flag))
    .join('. ')
}

/** Where a climate comes from, in a few words. */
export function climateSourceLabel({ manual, sourceKind, id }: ClimateOrigin): string {
  if (manual) return 'Параметры изменены вручную'
  if (sourceKind === 'era5-corrected') return 'Расчётные данные ERA5-Land с поправками'
  if (sourceKind === 'era5') return 'Расчётные данные ERA5-Land'
  return sourceKind === 'sp' || id?.startsWith('sp131-') ? 'Данные СП' : 'Ручные параметры'
}

/** Where the figures of the heating period come from. */
export function heatingPeriodNote({ manual, id, sourceKind }: ClimateOrigin): string {
  if (manual || (!id?.startsWith('sp131-') && !sourceKind)) return 'Ручные данные'
  return sourceKind?.startsWith('era5') ? 'ERA5-Land · 1973–2022' : 'по СП 131.13330.2025'
}
