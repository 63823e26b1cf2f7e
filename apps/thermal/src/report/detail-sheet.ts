import type { EnvelopeResult } from '@marlox/thermal-core'
import { formatFixed, formatGiven, MISSING_VALUE } from '@marlox/ui'
import { hasCondensation, isCapacityCheckPartial, verdictInWords } from '../results/moisture-verdict.ts'
import { truncateText } from '../texts/numbers.ts'
import { woodSpeciesLabels } from '../texts/wood-species.ts'
import { makeUpFormulas } from './make-up.ts'
import { shortNotes } from './notes.ts'
import { outerFaceHumidity, type ReportModel, TONE_STYLES } from './report-model.ts'
import { sheetHeader, titleBlock } from './sheet-parts.ts'
import { sheetTable } from './sheet-table.ts'
import { panel, rule, sheetFrame, text } from './svg.ts'

/** The second sheet: how the result came about, layer by layer. */
export function detailSheet(model: ReportModel): string {
  return sheetFrame([
    ...sheetHeader('Лист подробного анализа'),
    ...protectionBlock(model),
    ...moistureBlock(model),
    ...heatLossBlock(model),
    ...massBlock(model),
    ...notesBlock(model),
    ...titleBlock(model, 2),
  ])
}

function caption(y: number, title: string): string {
  return text(24, y, 3.2, title, { style: 'bold amber' })
}

function remark(y: number, content: string, style = 'muted'): string {
  return text(201, y, 2.35, content, { style, toRight: true })
}

/** Between the lines under a table. */
const NOTE_LINE = 3.5

function protectionBlock({ input, result }: ReportModel): string[] {
  const required = formatFixed(result.requiredResistance.base, 2)
  const rows = result.layers.map(layer => [
    layer.name,
    formatFixed(layer.thermalResistance, 3),
    formatFixed(layer.temperatureOutsideC, 1),
  ])
  const counted = result.layers.filter(layer => !layer.excludedFromThermalCalculation)
  const formulas = makeUpFormulas(
    input.layers.filter(({ id }) => counted.some(({ layerId }) => layerId === id)),
  )
  const sum = formulas.length > 0 ? 'ΣRᵢ' : 'Σ(δᵢ/λᵢ)'
  const height = 45 - NOTE_LINE * formulas.length
  return [
    caption(25, 'ТЕПЛОЗАЩИТА'),
    remark(25, `R₀ = 1/αв + ${sum} + 1/αн · требование СП ${required} м²·К/Вт`),
    ...sheetTable([['Материал', 'R, м²·К/Вт', 'T снаружи, °C'], ...rows], 24, 28, 177, height, [112, 32, 33]),
    ...formulas.map((formula, index) =>
      text(25, 28 + height + NOTE_LINE * (index + 1) - 0.5, 2.2, formula, { style: 'muted', room: 175 }),
    ),
  ]
}

function monthlyVerdict({ annualMoistureAssessment, diagnostics }: EnvelopeResult): string {
  if (annualMoistureAssessment === 'passes') return 'без остаточного накопления'
  if (annualMoistureAssessment === 'risk') return 'есть остаточное накопление'
  return diagnostics.some(({ code }) => code === 'MISSING_VAPOR')
    ? 'не определено сопротивление слоя пару, причина — в замечаниях'
    : 'недостаточно климатических данных'
}

function capacityVerdict(result: EnvelopeResult): string {
  if (result.moistureCapacityAssessment === 'risk') return 'превышен'
  if (result.moistureCapacityAssessment === 'insufficient-data')
    return isCapacityCheckPartial(result) ? 'проверен частично' : 'не проверен'
  return hasCondensation(result) ? 'не превышен' : 'проверка не требуется'
}

function moistureBlock({ input, result, moisture }: ReportModel): string[] {
  const rows = result.layers
    .filter(layer => !layer.excludedFromThermalCalculation)
    .map(layer => [
      layer.name,
      formatFixed(layer.temperatureOutsideC, 1),
      formatFixed(outerFaceHumidity(layer), 0),
      layer.vaporPressureOutsidePa === undefined ? MISSING_VALUE : layer.condensationRisk ? 'Есть' : 'Нет',
    ])
  const outside = `${formatGiven(input.outsideTemperatureC, 1)} °C / ${formatGiven(input.outsideHumidityPct)} %`
  const condensation = formatFixed(result.annualCondensationKgM2, 3)
  const drying = formatFixed(result.annualDryingPotentialKgM2, 3)
  const most = formatFixed(result.maxAccumulatedMoistureKgM2, 3)
  const lines: [y: number, line: string][] = [
    [132, `T и φ на наружной грани; риск проверен по толщине. Снаружи ${outside}.`],
    [135.5, `Помесячная оценка: ${monthlyVerdict(result)}. Δw: ${capacityVerdict(result)}.`],
    [
      139,
      `Контрольное сечение: конденсат ${condensation} · высыхание ${drying} · сезонный максимум ${most} кг/м².`,
    ],
  ]
  return [
    caption(79, 'ВЛАЖНОСТНЫЙ РЕЖИМ'),
    remark(79, verdictInWords(moisture), `bold ${TONE_STYLES[moisture.tone]}`),
    ...sheetTable(
      [['Слой', 'T грани, °C', 'φ грани, %', 'Риск в слое'], ...rows],
      24,
      82,
      177,
      47,
      [91, 31, 35, 20],
    ),
    ...lines.map(([y, line]) => text(25, y, 2.2, line, { style: 'muted' })),
  ]
}

function heatLossBlock({ input, result, fuel, woodSpecies }: ReportModel): string[] {
  const wood = woodSpeciesLabels[woodSpecies].toLowerCase()
  const lpg = `${formatFixed(fuel.lpgKg, 1)} кг / ${formatFixed(fuel.lpgLiters, 1)} л`
  const heatLoss: Cell[] = [
    [27, 'Площадь', `${formatGiven(input.areaM2, 1)} м²`],
    [58, 'Теплопотери', `${formatFixed(result.totalHeatLossW, 0)} Вт`],
    [101, 'За сезон', `${formatFixed(result.totalSeasonalEnergyKwh, 0)} кВт·ч`],
  ]
  const fuels: Cell[] = [
    [27, 'Природный газ', `${formatFixed(fuel.naturalGasM3, 1)} м³`],
    [70, 'Сжиженный газ', lpg],
    [126, 'Каменный уголь', `${formatFixed(fuel.coalTonnes, 3)} т`],
    [165, `Дрова · ${wood}`, `${formatFixed(fuel.woodStackedM3, 2)} м³`],
  ]
  return [
    caption(143, 'ТЕПЛОПОТЕРИ И ОЦЕНОЧНЫЙ РАСХОД ТОПЛИВА'),
    panel(146, 39),
    rule(27, 165, 198, 165),
    ...cellRow(heatLoss, 153, 160, 4.5),
    ...cellRow(fuels, 172, 179, 3.7),
  ]
}

type Cell = [x: number, title: string, value: string]

function cellRow(cells: Cell[], titleY: number, valueY: number, valueSize: number): string[] {
  return cells.flatMap(([x, title, value], index) => {
    const end = cells[index + 1]?.[0] ?? 200
    return [
      text(x, titleY, 2.45, title, { style: 'muted' }),
      text(x, valueY, valueSize, value, { style: 'bold mono', room: end - x - 2 }),
    ]
  })
}

function massBlock({ result }: ReportModel): string[] {
  const rows = result.layers.map(layer => [
    layer.name,
    formatGiven(layer.thicknessMm),
    formatFixed(layer.massPerAreaKgM2, 1),
  ])
  const density = formatFixed(result.averageDensityKgM3, 0)
  return [
    caption(194, 'МАССА И ПЛОТНОСТЬ'),
    remark(194, `m = Σ(ρᵢ × δᵢ) · средняя плотность ${density} кг/м³`),
    ...sheetTable([['Материал', 'Толщина, мм', 'Масса, кг/м²'], ...rows], 24, 197, 177, 35, [112, 32, 33]),
  ]
}

const SHOWN_NOTES = 7

function notesBlock(model: ReportModel): string[] {
  return [
    caption(241, 'ЗАМЕЧАНИЯ И ИСТОЧНИКИ'),
    ...shortNotes(model)
      .slice(0, SHOWN_NOTES)
      .map((note, index) =>
        text(27, 247 + index * 3.3, 2.05, truncateText(note, 146), { style: 'muted', room: 174 }),
      ),
  ]
}
