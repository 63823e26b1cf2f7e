/*
 * Shows the climate of the calculation as a strip: the settlement search, the main figures with
 * their source, and a chart of the monthly temperatures. The conditions come in as separate props
 * and are gathered into one object for the search. A choice there goes out through setInput and
 * returns as new props, from which the figures and the chart are formatted again.
 */
import { climateQualityNote, climateSourceLabel, heatingPeriodNote } from '@marlox/climate-selector'
import { ClimateChart, ClimateStrip } from '@marlox/climate-selector/views'
import { degreeDays, type EnvelopeInput } from '@marlox/thermal-core'
import { formatFixed, formatGiven, formatGivenSigned } from '@marlox/ui'
import { memo } from 'react'
import { type ClimateInUse, type SetInput, ThermalClimateSearch } from './thermal-climate-search.tsx'

/**
 * The climate and the outside conditions are spread out as props of their own, because memo
 * compares props one by one. A single object built anew by the parent would differ each time and
 * defeat it; the callbacks must keep their identity for the same reason.
 */
interface ThermalClimateStripProps extends ClimateInUse, Pick<EnvelopeInput, 'insideTemperatureC'> {
  /**
   * Handed on untouched to the search, which is what changes the input from here.
   */
  setInput: SetInput
  onChoosingPlace: (choosing: boolean) => void
  onOpenClimate: () => void
}

/** Neither an edit of the layers nor a new result draws it anew. */
export const ThermalClimateStrip = memo(function ThermalClimateStrip({
  insideTemperatureC,
  setInput,
  onChoosingPlace,
  onOpenClimate,
  ...inUse
}: ThermalClimateStripProps) {
  const { climate } = inUse
  return (
    <ClimateStrip
      search={<ThermalClimateSearch inUse={inUse} setInput={setInput} onBusy={onChoosingPlace} />}
      region={climate.region}
      onParameters={onOpenClimate}
      source={climateSourceLabel(climate)}
      qualityNote={climateQualityNote(climate)}
      values={{
        coldFiveDay: formatGivenSigned(climate.coldFiveDayC, 0),
        periodMean: formatGivenSigned(climate.heatingPeriodMeanC),
        periodDays: formatGiven(climate.heatingPeriodDays),
        degreeDays: formatFixed(degreeDays(insideTemperatureC, climate), 1),
        inside: formatGivenSigned(insideTemperatureC, 0),
      }}
      periodNote={heatingPeriodNote(climate)}
    >
      <ThermalClimateChart climate={climate} />
    </ClimateStrip>
  )
})

/**
 * A month without a temperature is told by undefined and gets a text of its own, so a mean of 0 °C
 * still reads as a value.
 */
function ThermalClimateChart({ climate }: Pick<EnvelopeInput, 'climate'>) {
  const humidity = formatGiven(climate.coldMonthHumidityPct)
  return (
    <ClimateChart
      monthlyMeanTemperatureC={climate.monthlyMeanTemperatureC}
      label={`Среднемесячная температура за год. Относительная влажность холодного месяца: ${humidity} процентов. ${climateSourceLabel(climate)}. Линия показывает порог отопительного периода плюс 8 градусов Цельсия.`}
      readout={({ label, temperatureC }) =>
        temperatureC === undefined
          ? `${label} · Нет данных`
          : `${label} · ${formatGivenSigned(temperatureC)} °C · φ хол. месяца: ${humidity} %`
      }
      monthLabel={({ label, temperatureC, isHeatingMonth }) =>
        temperatureC === undefined
          ? `${label}: нет данных`
          : `${label}: ${formatGivenSigned(temperatureC)} °C${isHeatingMonth ? '; отопительный период' : ''}`
      }
    />
  )
}
