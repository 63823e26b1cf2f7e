import type { EnvelopeClimate } from '@marlox/thermal-core'

const climateQualityFlagTexts: Readonly<Record<string, string>> = {
  'sparse-controls': 'Мало близких контрольных пунктов СП',
  mountain: 'Горная местность: местные условия могут отличаться',
  'coastal-grid': 'Прибрежная сетка: использованы доступные сухопутные ячейки',
  'correction-invalid': 'Поправки не применены: требуется проверка',
}

/** What is to be known about the quality of a climate, in words. */
export function climateQualityNote({ qualityFlags = [] }: EnvelopeClimate): string {
  return qualityFlags
    .map(flag => (Object.hasOwn(climateQualityFlagTexts, flag) ? climateQualityFlagTexts[flag] : flag))
    .join('. ')
}
