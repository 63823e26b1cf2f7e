/*
 * Shows the climate strip: settlement search, design figures and a chart of monthly temperatures.
 * `useClimateChoice` owns the choice and reports each status to the parent, while the search feeds
 * it with chosen profiles and its own progress. Two values drive the view. `climate` is the last
 * known settlement and fills the place, region and quality note, while `ready` exists only in the
 * ready status and fills the figures and chart. During a new search the place therefore stays in
 * view while the old figures disappear.
 */
import { climateQualityNote, climateSourceLabel, heatingPeriodNote } from '@marlox/climate-selector'
import { NORMATIVE_PROFILES } from '@marlox/climate-selector/normative-profiles'
import { ClimateChart, ClimateSearch, ClimateStrip } from '@marlox/climate-selector/views'
import { formatUpTo } from '@marlox/ui'
import { useState } from 'react'
import { loadClimate } from './chosen-settlement.ts'
import type { Climate, ClimateStripStatus } from './strip-status.ts'
import { useClimateChoice } from './use-climate-choice.ts'

interface UnderfloorClimateStripProps {
  /** For the degree-days. */
  insideTemperatureC: number
  /**
   * Gets every status, including that of a restored settlement.
   */
  onStateChange: (status: ClimateStripStatus) => void
  /** Called before the strip shows a climate that the user has chosen; not for a restored one. */
  onUserSelection: (profile: Climate) => void
}

/**
 * The key under which the search is told to keep its recent settlements; changing it would part
 * users from their present list.
 */
const RECENT_KEY = 'marlox.underfloor-recent-climates.v1'
const CHOOSE_SETTLEMENT = 'Выберите населённый пункт'

export function UnderfloorClimateStrip({
  insideTemperatureC,
  onStateChange,
  onUserSelection,
}: UnderfloorClimateStripProps) {
  const { climate, strip, choose, followSearch } = useClimateChoice(onStateChange)
  const [showsDetails, setShowsDetails] = useState(false)
  // Undefined during loading and after an error, even if an earlier climate is still known.
  const ready = strip.status === 'ready' ? strip.profile : undefined
  // The pattern takes an optional final dot, so a source ends in exactly one dot whether or not it
  // had its own: both "Table 1" and "Table 1." give "Table 1."
  const origin = ready
    ? ready.source.replace(/\.?$/, '.')
    : 'Для расчёта по грунту выберите населённый пункт.'
  return (
    <ClimateStrip
      search={
        <ClimateSearch
          place={climate ?? { locality: '' }}
          load={loadClimate}
          onChoose={(profile, option) => {
            // Comes before `choose`, so the parent hears that the user made this choice before the
            // ready status arrives through `onStateChange`.
            onUserSelection(profile)
            choose(profile, option)
          }}
          onStatus={followSearch}
          recentKey={RECENT_KEY}
          offline={NORMATIVE_PROFILES}
          withoutClimateAdvice="Выберите другой населённый пункт."
          emptyText="Пункт не найден. Уточните название населённого пункта."
        />
      }
      region={climate?.region || CHOOSE_SETTLEMENT}
      parametersLabel="Параметры климата ↗"
      onParameters={() => setShowsDetails(!showsDetails)}
      details={{
        open: showsDetails,
        text: `${origin} Используется холодная пятидневка обеспеченностью 0,92.`,
      }}
      source={sourceLine(strip)}
      qualityNote={climateQualityNote(climate ?? {})}
      values={{ ...(ready && designValues(ready, insideTemperatureC)), inside: signed(insideTemperatureC) }}
      periodNote={ready ? heatingPeriodNote(ready) : CHOOSE_SETTLEMENT}
    >
      <ClimateChart
        monthlyMeanTemperatureC={ready?.monthlyMeanTemperatureC}
        label="Среднемесячная температура за год"
        readout={({ label, temperatureC }) =>
          `${label} · ${temperatureC === undefined ? 'Н/Д' : `${signed(temperatureC)} °C`}`
        }
        monthLabel={({ label, temperatureC }) =>
          `${label}: ${temperatureC === undefined ? 'нет данных' : `${signed(temperatureC)} °C`}`
        }
      />
    </ClimateStrip>
  )
}

function signed(temperatureC: number): string {
  // Only a value above 0 gets a plus, so zero stands without a sign.
  return `${temperatureC > 0 ? '+' : ''}${formatUpTo(temperatureC, 1)}`
}

/**
 * Used only with a ready profile; otherwise the strip gets just the inside temperature.
 * Degree-days are the difference between inside and mean outdoor temperature times the length of
 * the period: 20 °C inside, a mean of -3 °C and 200 days give (20 + 3) × 200 = 4600. They use the
 * profile's own figures, not the rounded ones on display.
 */
function designValues({ coldFiveDayC, heatingPeriodMeanC, heatingPeriodDays }: Climate, insideC: number) {
  return {
    coldFiveDay: signed(coldFiveDayC),
    periodMean: signed(heatingPeriodMeanC),
    periodDays: formatUpTo(heatingPeriodDays, 0),
    degreeDays: formatUpTo((insideC - heatingPeriodMeanC) * heatingPeriodDays, 1),
  }
}

/**
 * Gives one line for each status; an error shows its own message in place of the source.
 */
function sourceLine(strip: ClimateStripStatus): string {
  if (strip.status === 'ready') return climateSourceLabel(strip.profile)
  if (strip.status === 'error') return strip.message
  return strip.status === 'loading' ? 'Загрузка…' : 'Температура пока не выбрана'
}
