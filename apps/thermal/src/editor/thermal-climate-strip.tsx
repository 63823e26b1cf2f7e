/*
 * Shows the climate in use as a settlement picker, four design figures and a chart. All of it is
 * derived from the input on each render, so a choice in the search box goes out through setInput
 * and comes back here as new figures. Manual editing is left to the parent, which is told through
 * onOpenClimate.
 */
import { degreeDays, type EnvelopeClimate, type EnvelopeInput } from '@marlox/thermal-core'
import { Button, formatFixed, formatSigned } from '@marlox/ui'
import { SlidersHorizontal } from 'lucide-react'
import { climateSourceLabel } from '../climate/settlement-climate.ts'
import { climateQualityNote } from '../texts/climate.ts'
import { ThermalClimateChart } from './thermal-climate-chart.tsx'
import { type SetInput, ThermalClimateSearch } from './thermal-climate-search.tsx'

interface ThermalClimateStripProps {
  input: EnvelopeInput
  setInput: SetInput
  onOpenClimate: () => void
}

/** Where the climate comes from, and the design values taken from it. */
export function ThermalClimateStrip({ input, setInput, onOpenClimate }: ThermalClimateStripProps) {
  const { climate, insideTemperatureC } = input
  // The captions also serve as React keys below, so they must stay distinct. The degree days
  // depend on the inside temperature as well as the climate, so that figure changes even when the
  // settlement does not.
  const figures = [
    {
      caption: 'Холодная пятидневка',
      value: formatSigned(climate.coldFiveDayC, 0),
      unit: '°C',
      note: 'обеспеченность 0,92',
    },
    {
      caption: 'Средняя за период',
      value: formatSigned(climate.heatingPeriodMeanC),
      unit: '°C',
      note: 'tср ≤ +8 °C',
    },
    {
      caption: 'Длительность периода',
      value: formatFixed(climate.heatingPeriodDays, 0),
      unit: 'суток',
      note: periodNote(climate),
    },
    {
      caption: 'ГСОП',
      value: formatFixed(degreeDays(insideTemperatureC, climate), 1),
      unit: '°C·сут',
      note: `при tв = ${formatSigned(insideTemperatureC, 0)} °C`,
    },
  ]
  // An empty quality note is turned into undefined, so the source label then carries no title
  // attribute at all.
  return (
    <section className="ui-panel thermal-climate" aria-label="Климатические данные расчёта">
      <div className="thermal-settlement">
        <span className="ui-field-caption">Населённый пункт</span>
        <ThermalClimateSearch input={input} setInput={setInput} />
        <div className="thermal-region">
          <span title={climate.region}>{climate.region}</span>
          <Button variant="link" onClick={onOpenClimate}>
            <SlidersHorizontal size={12} aria-hidden /> Параметры климата
          </Button>
        </div>
        <small title={climateQualityNote(climate) || undefined}>{climateSourceLabel(climate)}</small>
      </div>
      {figures.map(({ caption, value, unit, note }) => (
        <p key={caption} className="thermal-figure">
          <span className="ui-field-caption">{caption}</span>
          <span>
            <b>{value}</b> {unit}
          </span>
          <small>{note}</small>
        </p>
      ))}
      <ThermalClimateChart climate={climate} />
    </section>
  )
}

function periodNote({ manual, id, sourceKind }: EnvelopeClimate): string {
  // The manual flag wins over everything else. Without it, either an id starting with "sp131-" or
  // some sourceKind is enough to count as known data; a climate with neither is labelled manual
  // too.
  if (manual || (!id?.startsWith('sp131-') && !sourceKind)) return 'Ручные данные'
  // A climate with an "sp131-" id and no sourceKind falls through to the code of practice label,
  // since only the "era5" prefix selects the other one.
  return sourceKind?.startsWith('era5') ? 'ERA5-Land · 1973–2022' : 'по СП 131.13330.2025'
}
