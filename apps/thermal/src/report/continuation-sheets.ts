import type { EnvelopeLayer, LayerResult } from '@marlox/thermal-core'
import { formatFixed, formatGiven } from '@marlox/ui'
import { makeUp } from './make-up.ts'
import { ownLayerValues } from './own-values.ts'
import { outerFaceHumidity, placeText, type ReportModel } from './report-model.ts'
import { sheetHeader, titleBlock } from './sheet-parts.ts'
import { sheetFrame, text } from './svg.ts'
import { fittedSize } from './text-width.ts'
import { wrapReportText } from './wrap-text.ts'

const FIRST_SHEET_NUMBER = 3
const FIRST_LINE_Y = 26
const LAST_LINE_Y = 264
const LINE_HEIGHT = 4
const PARAGRAPH_GAP = 2
const FONT_SIZE = 2.6
const LINE_ROOM = 175

interface Paragraph {
  content: string
  style?: 'bold'
}

/** The whole construction and every note in running text: nothing that the first two sheets had to cut is lost. */
export function continuationSheets(model: ReportModel, notes: string[]): string[] {
  const sheets: string[][] = [[]]
  let y = FIRST_LINE_Y
  for (const { content, style } of paragraphs(model, notes)) {
    const lines = wrapReportText(content)
    const end = y + lines.length * LINE_HEIGHT + PARAGRAPH_GAP
    // A heading goes to the next sheet with the line that follows it.
    if (style === 'bold' && end > LAST_LINE_Y) y = end
    const size = lines.reduce((fitted, line) => fittedSize(line, fitted, LINE_ROOM, style), FONT_SIZE)
    for (const line of lines) {
      if (y > LAST_LINE_Y) {
        sheets.push([])
        y = FIRST_LINE_Y
      }
      sheets.at(-1)!.push(text(26, y, size, line, { style }))
      y += LINE_HEIGHT
    }
    y += PARAGRAPH_GAP
  }
  return sheets.map((lines, index) =>
    sheetFrame([
      ...sheetHeader('Подробные данные · продолжение'),
      ...lines,
      ...titleBlock(model, FIRST_SHEET_NUMBER + index),
    ]),
  )
}

function paragraphs(model: ReportModel, notes: string[]): Paragraph[] {
  const { input } = model
  return [
    { content: input.name, style: 'bold' },
    { content: placeText(input) },
    ...input.layers.flatMap((layer, index) => layerParagraphs(model, layer, index + 1)),
    { content: 'ЗАМЕЧАНИЯ И ИСТОЧНИКИ', style: 'bold' },
    ...notes.map(content => ({ content })),
  ]
}

function layerParagraphs(model: ReportModel, layer: EnvelopeLayer, number: number): Paragraph[] {
  const found = model.result.layers.find(({ layerId }) => layerId === layer.id)
  const { material } = layer
  const resistance = formatFixed(found?.thermalResistance, 3)
  const vapor = formatFixed(found?.vaporResistance, 3)
  const mass = formatFixed(found?.massPerAreaKgM2, 3)
  const temperature = formatFixed(found?.temperatureOutsideC, 2)
  const humidity = formatFixed(outerFaceHumidity(found), 2)
  const lines = [
    material && material.name !== layer.name && `Материал: ${material.name}`,
    ...makeUp(layer, model.input.operationCondition),
    ownLayerValues(model, layer),
    `Толщина ${formatGiven(layer.thicknessMm, 1)} мм; R ${resistance} м²·К/Вт; Rп ${vapor} м²·ч·Па/мг; масса ${mass} кг/м².`,
    `Температура наружной грани ${temperature} °C; относительная влажность ${humidity} %; риск конденсации ${condensationRisk(found)}.`,
  ]
  return [
    { content: `${number}. ${layer.name}${layer.enabled ? '' : ' (отключён)'}`, style: 'bold' },
    ...lines.flatMap(content => (content ? [{ content }] : [])),
  ]
}

function condensationRisk(layer: LayerResult | undefined): string {
  if (layer?.vaporPressureOutsidePa === undefined) return 'не определён'
  return layer.condensationRisk ? 'есть' : 'нет'
}
