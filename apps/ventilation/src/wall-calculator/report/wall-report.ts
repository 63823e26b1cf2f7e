import { climateSource } from '@marlox/climate-selector/climate-source'
import type { PdfContent, PdfDefinition } from '@marlox/pdf/writer'
import {
  CONDITION_LETTERS,
  type EnvelopeInput,
  type EnvelopeResult,
  positionCoefficientText,
} from '@marlox/thermal-core'
import { numberFieldText } from '@marlox/ui'
import { airText } from '../conditions/air-text.ts'
import { countedInput } from '../counted-input.ts'
import { annualVerdict, condensationVerdict, resistanceVerdict, type Verdict } from '../engine/verdicts.ts'
import { OWN_MATERIAL_SOURCE } from '../layers/layer-edits.ts'
import { CONSTRUCTION_KIND_LABELS } from '../reference/construction-kinds.ts'
import { temperatureLine } from '../temperature-line.ts'
import type { Calculated } from '../wall-calculation.ts'
import { formatWallNumber } from '../wall-numbers.ts'
import { makeUp, ownMaterialValues, ownOutsideAir, ownValues, type PrintedLayer } from './own-values.ts'

const COLORS = { muted: '#5a6a72', warm: '#a96017', risk: '#a2342c' }
const TONE_COLORS: Readonly<Partial<Record<Verdict['tone'], string>>> = {
  warning: COLORS.warm,
  risk: COLORS.risk,
}
const DRAWING_PT = { width: 500, height: 90 }
/** What the figures of the layer table leave. Given as a number, it holds against a name of one endless word. */
const LAYER_NAME_PT = 239

export function wallReport({ input: given, result }: Calculated): PdfDefinition {
  const input = countedInput(given)
  const { locality, region } = input.climate
  const layers = result.layers.map(({ layerId, excludedFromThermalCalculation: excluded }) => ({
    layer: input.layers.find(({ id }) => id === layerId)!,
    condition: input.operationCondition,
    excluded,
  }))
  const messages = result.diagnostics.map(({ message }) => message)
  return {
    pageSize: 'A4',
    pageMargins: [38, 42, 38, 42],
    defaultStyle: { fontSize: 9 },
    styles: {
      title: { fontSize: 22, bold: true },
      heading: { fontSize: 13, bold: true, margin: [0, 16, 0, 6] },
      muted: { fontSize: 8, color: COLORS.muted },
    },
    footer: (page, pages) => ({
      text: `${page} / ${pages}`,
      alignment: 'right',
      margin: [0, 0, 38, 0],
      style: 'muted',
    }),
    content: [
      { text: 'Quenvar · Теплотехнический расчёт', style: 'title' },
      { text: input.name, fontSize: 14, margin: [0, 4, 0, 2] },
      {
        text: `${[locality, region].filter(Boolean).join(', ')} · ${result.methodVersion}\n${conditions(input)}`,
        style: 'muted',
      },
      heading('Основные результаты'),
      mainResults(result),
      heading('Температура по толщине'),
      temperatureDrawing({ input, result }),
      heading('Слои от помещения к улице'),
      layerTable(layers, result),
      heading('Тепловая защита и потери'),
      { ul: protectionLines({ input, result }) },
      heading('Диагностика'),
      messages.length > 0 ? { ul: messages } : 'Ошибок и предупреждений нет.',
      heading('Источники'),
      { ul: sources(input, layers) },
      {
        text: 'Расчёт предназначен для предварительной оценки. Проектные решения требуют проверки специалистом применительно к объекту.',
        color: COLORS.warm,
        margin: [0, 16, 0, 0],
      },
    ],
  }
}

function heading(text: string): PdfContent {
  return { text, style: 'heading' }
}

/** The air on both sides, and what else the figures below hold for. */
function conditions(input: EnvelopeInput): string {
  return [
    CONSTRUCTION_KIND_LABELS[input.kind],
    `условия эксплуатации ${CONDITION_LETTERS[input.operationCondition]}`,
    airText(input),
  ].join(' · ')
}

function mainResults(result: EnvelopeResult): PdfContent {
  const verdict = resistanceVerdict(result)
  return {
    bold: true,
    columns: [
      {
        text: `Сопротивление\n${formatWallNumber(result.thermalResistance)} м²·К/Вт\n${verdict.title}`,
        color: TONE_COLORS[verdict.tone],
      },
      { text: `Масса\n${formatWallNumber(result.massPerAreaKgM2, 1)} кг/м²` },
      { text: `Толщина\n${formatWallNumber(result.actualThicknessMm, 0)} мм` },
    ],
  }
}

function temperatureDrawing(calculated: Calculated): PdfContent {
  const { temperatures, lowest, highest } = temperatureLine(calculated)
  const { width, height } = DRAWING_PT
  const span = Math.max(1, highest - lowest)
  const points = temperatures.map((temperatureC, index) => ({
    x: (index * width) / Math.max(1, temperatures.length - 1),
    y: height - ((temperatureC - lowest) / span) * height,
  }))
  return {
    canvas: points.slice(1).map(({ x, y }, index) => ({
      type: 'line',
      x1: points[index]!.x,
      y1: points[index]!.y,
      x2: x,
      y2: y,
      lineWidth: 2,
      lineColor: COLORS.warm,
      lineCap: 'round',
    })),
  }
}

function layerTable(layers: PrintedLayer[], result: EnvelopeResult): PdfContent {
  const nameOf = (printed: PrintedLayer) => {
    const own = ownValues(printed).join(' · ')
    return [printed.layer.name, makeUp(printed), own && `Значения пользователя: ${own}`]
      .filter(Boolean)
      .join('\n')
  }
  const row = (number: string, name: string, ...figures: string[]) => [
    number,
    name,
    ...figures.map(text => ({ text, alignment: 'right' as const })),
  ]
  return {
    layout: 'lightHorizontalLines',
    table: {
      headerRows: 1,
      widths: [18, LAYER_NAME_PT, 48, 44, 45, 45],
      body: [
        row('№', 'Слой', 'мм', 'кг/м²', 'R', 'T нар., °C'),
        ...result.layers.map((layer, index) =>
          row(
            String(index + 1),
            nameOf(layers[index]!),
            numberFieldText(layer.thicknessMm),
            formatWallNumber(layer.massPerAreaKgM2, 1),
            formatWallNumber(layer.thermalResistance, 3),
            formatWallNumber(layer.temperatureOutsideC, 1),
          ),
        ),
      ],
    },
  }
}

function protectionLines({ input, result }: Calculated): PdfContent[] {
  const { base, sanitary, conditionalMinimum, conditionalCoefficient } = result.requiredResistance
  const flux = (figure: string) => [figure, positionCoefficientText(input.kind)].filter(Boolean).join(' ')
  const amounts = (first?: number, second?: number) =>
    `${formatWallNumber(first, 3)} / ${formatWallNumber(second, 3)} кг/м²`
  return [
    `Базовое требование: ${formatWallNumber(base)} м²·К/Вт`,
    `Санитарное требование: ${formatWallNumber(sanitary)} м²·К/Вт`,
    `Условный минимум при подтвержденной компенсации: ${formatWallNumber(conditionalMinimum)} м²·К/Вт (mр = ${formatWallNumber(conditionalCoefficient)})`,
    flux(`Тепловой поток: ${formatWallNumber(result.heatLossWM2)} Вт/м²`),
    flux(`За отопительный период: ${formatWallNumber(result.seasonalEnergyKwhM2, 1)} кВт·ч/м²`),
    ...[condensationVerdict(result), annualVerdict(result)].map(({ title, note, tone }) => ({
      text: `${title}. ${note}`,
      color: TONE_COLORS[tone],
    })),
    `Конденсация / потенциал высыхания: ${amounts(result.annualCondensationKgM2, result.annualDryingPotentialKgM2)}`,
    `Максимум / допустимо по Δw: ${amounts(result.maxAccumulatedMoistureKgM2, result.allowableAccumulatedMoistureKgM2)}`,
  ]
}

/** No source is named for a value that the user put in the place of its own. */
function sources(input: EnvelopeInput, layers: PrintedLayer[]): string[] {
  const outsideAir = ownOutsideAir(input)
  const materials = layers.flatMap(({ layer }) => [layer.material, layer.secondaryMaterial])
  const materialSources = new Set(materials.flatMap(material => material?.source || []))
  const departedFrom = new Set(
    layers
      .filter(printed => ownMaterialValues(printed).length > 0)
      .map(({ layer }) => layer.material!.source),
  )
  return [
    climateSource(input.climate),
    ...(outsideAir && [`Наружный воздух задан в расчёте: ${outsideAir}`]),
    'СП 50.13330.2024 «Тепловая защита зданий»',
    ...[...materialSources].map(source =>
      departedFrom.has(source) && source !== OWN_MATERIAL_SOURCE
        ? `Кроме значений пользователя: ${source}`
        : source,
    ),
  ]
}
