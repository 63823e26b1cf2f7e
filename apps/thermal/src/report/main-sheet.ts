import { climateSource } from '@marlox/climate-selector/climate-source'
import {
  CONDITION_LETTERS,
  degreeDays,
  type EnvelopeClimate,
  positionCoefficientText,
  resistanceTone,
} from '@marlox/thermal-core'
import { formatFixed, formatGiven, formatUpTo } from '@marlox/ui'
import { thermalProtectionVerdict, WITHOUT_BRIDGES } from '../results/analysis/thermal-protection-verdict.ts'
import { truncateText } from '../texts/numbers.ts'
import { layerList } from './layer-list.ts'
import { placeText, type ReportModel, TONE_STYLES } from './report-model.ts'
import { sectionChart } from './section-chart.ts'
import { sheetHeader, titleBlock } from './sheet-parts.ts'
import { panel, rule, sheetFrame, text } from './svg.ts'
import { wrapReportText } from './wrap-text.ts'

/** The first sheet: what was calculated, for which climate, and the result. */
export function mainSheet(model: ReportModel): string {
  return sheetFrame([
    ...sheetHeader('Лист основных данных'),
    ...climateBlock(model),
    ...conditionsBlock(model),
    ...constructionBlock(model),
    caption(101, 'СОСТАВ СЛОЁВ · ИЗНУТРИ НАРУЖУ'),
    ...layerList(model),
    ...temperatureBlock(model),
    ...summary(model),
    ...titleBlock(model, 1),
  ])
}

function caption(y: number, title: string): string {
  return text(24, y, 3, title, { style: 'bold amber' })
}

/** A small name and, behind it, the value that reaches at most up to `end`. */
function labelled(
  [labelX, label, labelSize]: [x: number, label: string, size: number],
  [valueX, value, valueSize]: [x: number, value: string, size: number],
  y: number,
  end: number,
  color = '',
): string[] {
  return [
    text(labelX, y, labelSize, label, { style: 'muted' }),
    text(valueX, y, valueSize, value, { style: `mono ${color}`.trim(), room: end - valueX }),
  ]
}

function climateBlock({ input }: ReportModel): string[] {
  const { climate } = input
  const mean = formatGiven(climate.heatingPeriodMeanC, 1)
  const days = formatGiven(climate.heatingPeriodDays)
  const source = sourceLines(climate)
  const extraLines = source.length - 1
  const gsop = formatFixed(degreeDays(input.insideTemperatureC, climate), 0)
  return [
    caption(25, 'КЛИМАТ'),
    panel(28, 22 + extraLines * 1.6),
    text(27, 34, 3.5, truncateText(placeText(input), 64), { style: 'bold', room: 171 }),
    ...labelled(
      [27, 'Холодная пятидневка', 2.5],
      [61, `${formatGiven(climate.coldFiveDayC)} °C`, 3.4],
      41,
      81,
      'blue',
    ),
    ...labelled([82, 'Отопительный период', 2.5], [121, `${mean} °C · ${days} сут`, 3.4], 41, 157),
    ...labelled([158, 'ГСОП', 2.5], [177, gsop, 3.4], 41, 199, 'amber'),
    ...source.map((line, index) =>
      text(27, 47 - extraLines * 0.6 + index * 2.8, 2.15, line, { style: 'muted', room: 171 }),
    ),
  ]
}

/** One line names the source; up to three have room for what the user put in the place of its values. */
function sourceLines(climate: EnvelopeClimate): string[] {
  const source = climateSource(climate)
  if (!climate.manual) return [truncateText(source, 138)]
  const [first = '', second, ...rest] = wrapReportText(source, 145)
  if (second === undefined) return [first]
  return rest.length > 0 ? [first, second, truncateText(rest.join(' '), 145)] : [first, second]
}

function conditionsBlock({ input, result }: ReportModel): string[] {
  const air = (temperatureC: number, humidityPct: number) =>
    `${formatGiven(temperatureC, 1)} °C · ${formatGiven(humidityPct)} %`
  const area = formatGiven(input.areaM2, 1)
  const thickness = formatUpTo(result.actualThicknessMm, 1)
  return [
    caption(57, 'УСЛОВИЯ РАСЧЁТА'),
    panel(60, 15),
    ...labelled(
      [27, 'Внутри', 2.35],
      [44, air(input.insideTemperatureC, input.insideHumidityPct), 3.5],
      66,
      82,
    ),
    ...labelled(
      [83, 'Снаружи', 2.35],
      [105, air(input.outsideTemperatureC, input.outsideHumidityPct), 3.5],
      66,
      150,
      'blue',
    ),
    ...labelled(
      [151, 'Эксплуатация', 2.35],
      [181, CONDITION_LETTERS[input.operationCondition], 3.5],
      66,
      199,
    ),
    text(27, 72, 2.35, `Площадь ${area} м² · фактическая толщина ${thickness} мм`, { style: 'muted' }),
  ]
}

function constructionBlock({ typeLabel, surface }: ReportModel): string[] {
  const inside = formatFixed(surface.insideHeatTransferCoefficient, 1)
  const outside = formatFixed(surface.outsideHeatTransferCoefficient, 0)
  return [
    caption(82, 'ОГРАЖДАЮЩАЯ КОНСТРУКЦИЯ'),
    panel(85, 12),
    text(27, 91, 3.3, typeLabel, { style: 'bold', room: 85 }),
    ...labelled([113, 'αв', 2.45], [121, inside, 3.2], 91, 139),
    ...labelled([140, 'αн', 2.45], [148, outside, 3.2], 91, 168),
    ...labelled([169, 'n', 2.45], [175, formatFixed(surface.positionCoefficient, 2), 3.2], 91, 199),
  ]
}

function temperatureBlock(model: ReportModel): string[] {
  const { input, result, moisture } = model
  const protection = thermalProtectionVerdict(result)
  const { thermalResistance = Number.NaN, certainResistance } = result
  const { base, sanitary } = result.requiredResistance
  const resistanceStyle = TONE_STYLES[resistanceTone(thermalResistance, sanitary, base, certainResistance)]
  const moistureStyle = TONE_STYLES[moisture.tone]
  const inside = `Внутри ${formatGiven(input.insideTemperatureC)} °C`
  const outside = `Снаружи ${formatGiven(input.outsideTemperatureC)} °C`
  return [
    caption(181, 'ТЕМПЕРАТУРА И ВЛАЖНОСТЬ'),
    text(27, 188, 5, `R₀ = ${formatFixed(thermalResistance, 2)}`, {
      style: `bold mono ${resistanceStyle}`,
      room: 31,
    }),
    text(59, 188, 3, 'м²·К/Вт'),
    text(75, 188, 3.2, protection.label, {
      style: `bold ${TONE_STYLES[protection.tone]}`,
      room: 57,
    }),
    text(
      27,
      192,
      2.5,
      `Требуется по СП ${formatFixed(base)} как для жилых зданий · санитарный минимум ${formatFixed(sanitary)} м²·К/Вт`,
      { room: 100 },
    ),
    text(27, 196, 2.5, `R₀ ${WITHOUT_BRIDGES}`, { room: 100 }),
    text(198, 188, 3.2, moisture.label, { style: `bold ${moistureStyle}`, toRight: true, room: 64 }),
    ...(moisture.detail
      ? [text(198, 194, 2.7, moisture.detail, { style: moistureStyle, toRight: true })]
      : []),
    ...sectionChart(model),
    text(27, 237, 2.2, inside, { style: 'muted' }),
    text(198, 237, 2.2, outside, { style: 'muted', toRight: true }),
  ]
}

function summary({ input, result }: ReportModel): string[] {
  const { heatLossWM2, thermalResistance, massPerAreaKgM2 } = result
  const cells: [x: number, title: string, value: string, unitX: number, unit: string][] = [
    [
      27,
      ['Тепловой поток q', positionCoefficientText(input.kind)].filter(Boolean).join(' '),
      formatFixed(heatLossWM2, 1),
      57,
      'Вт/м²',
    ],
    [
      86,
      'Теплопередача U',
      formatFixed(thermalResistance ? 1 / thermalResistance : undefined, 3),
      116,
      'Вт/(м²·К)',
    ],
    [145, 'Масса 1 м²', formatFixed(massPerAreaKgM2, 1), 178, 'кг/м²'],
  ]
  return [
    panel(243, 25),
    rule(83, 243, 83, 268),
    rule(142, 243, 142, 268),
    ...cells.flatMap(([x, title, value, unitX, unit]) => [
      text(x, 250, 2.5, title, { style: 'muted', room: 53 }),
      text(x, 259, 5, value, { style: 'bold mono', room: unitX - x - 1 }),
      text(unitX, 259, 2.7, unit),
    ]),
  ]
}
