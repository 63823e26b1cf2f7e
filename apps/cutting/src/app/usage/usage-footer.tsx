import type { MessageKey } from '../../language/catalogues.ts'
import { currentLocale } from '../../language/current-language.ts'
import { translate } from '../../language/translate.ts'
import type { UsageCounters } from './use-usage-counters.ts'

function counterTexts({ unavailable, countsVisits }: UsageCounters): [name: MessageKey, tooltip: MessageKey] {
  if (unavailable) return ['Счётчики временно недоступны.', 'Счётчики временно недоступны.']
  return countsVisits
    ? [
        'Посещения / нажатия «Рассчитать раскрой»',
        'Посещения / нажатия «Рассчитать раскрой». Повторные открытия в пределах 30 минут активности объединяются.',
      ]
    : [
        'Посетители / нажатия «Рассчитать раскрой»',
        'Уникальные браузеры / нажатия «Рассчитать раскрой». Повторное открытие в том же браузере не увеличивает число посетителей.',
      ]
}

export function UsageFooter({ counters }: { counters: UsageCounters }) {
  const [name, tooltip] = counterTexts(counters)
  const show = (count: number | undefined) => count?.toLocaleString(currentLocale()) ?? '—'
  return (
    <>
      <span>{translate('Quenvar · Линейный раскрой')} ·</span>
      <span role="note" aria-label={translate(name)} title={translate(tooltip)}>
        {show(counters.totals?.visitors)} / {show(counters.totals?.calculations)}
      </span>
    </>
  )
}
