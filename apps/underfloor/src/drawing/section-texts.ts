/*
 * Turns the input and the state of the calculation into the strings around the drawing, its
 * tooltips and its accessible name. `sectionTexts` builds the visible lines first and then reuses
 * them in the name, so that both give the same figures. A missing figure becomes a placeholder,
 * whereas the input's own temperatures are printed without a result. `degrees` and `placeholder`
 * also serve the marks inside the drawing, which keeps their format the same.
 */
import { formatFixed, formatUpTo } from '@marlox/ui'
import {
  heatPerArea,
  lowerBoundaryOf,
  type SectionInput,
  type SectionResult,
  surfaceRipple,
} from '@marlox/underfloor-core'
import type { SectionCalculation } from '../calculation/use-section-calculation.ts'

const NOT_AVAILABLE = 'Н/Д'

const SECTION_CHART_TEXT =
  'График показывает температуру верха стяжки под покрытием вдоль пола. Подписи над трубами и холодные зоны дают температуру наружной поверхности пола с учётом покрытия. Вертикальная шкала условная: максимум лежит на верху стяжки, минимум — на уровне верха труб; это не температура по глубине. Стяжка и утеплитель нарисованы с постоянной высотой в отношении 2:1, а покрытие с клеем или подложкой — одним дополнительным слоем около 10 % этой высоты; в расчёте используются реальные толщины. При наведении точка движется по наружной поверхности пола и показывает её температуру в этом месте. Пунктир продолжается до кривой верха стяжки в том же месте.'

/**
 * Shared by the tooltips above and below the drawing, so it has to cover both directions of heat.
 */
const HEAT_FLOW_TEXT =
  'Указан средний тепловой поток по всей поверхности повторяющегося ряда труб, из баланса двумерного разреза, в Вт/м². P↑ идёт в помещение сверху, P↓ — вниз через все выбранные слои. Положительное значение — поток от пола к воздуху, отрицательное — обратно. Характеристики ISO 11855-2 согласуются с температурным полем итерациями. Это среднее по площади, а не среднее двух температур над осями труб.'

export function degrees(temperatureC: number): string {
  return `${formatFixed(temperatureC, 1)} °C`
}

/** What stands in place of a figure that is being computed or cannot be. */
export function placeholder(busy: boolean): string {
  return busy ? '…' : NOT_AVAILABLE
}

function heatFlowExplanation(result?: SectionResult): string {
  // The mean temperature and the coefficients exist only in a result; before that the general text
  // stands alone.
  if (!result) return HEAT_FLOW_TEXT
  const above = formatFixed(result.coefficientAboveWm2K, 1)
  const below = formatFixed(result.coefficientBelowWm2K, 1)
  return `${HEAT_FLOW_TEXT} Средняя поверхность сверху: ${degrees(result.meanSurfaceAboveC)}. Действующий суммарный коэффициент сверху: ${above}, снизу: ${below} Вт/(м²·К).`
}

/** The three lines around the drawing with their tooltips, and the drawing in words. */
export function sectionTexts(input: SectionInput, { result, busy, issue }: SectionCalculation) {
  // An existing result takes precedence over `busy`: its figures stay readable during a
  // recalculation, and the ellipsis appears only when there is nothing to show.
  const figure = (read: (result: SectionResult) => number) =>
    result ? formatFixed(read(result), 1) : placeholder(busy)
  // The result holds heat per metre of pipe; the spacing turns it into heat per area, the unit of
  // the printed line.
  const heatUp = figure(({ heatAboveWm }) => heatPerArea(heatAboveWm, input.spacingMm))
  const heatDown = figure(({ heatBelowWm }) => heatPerArea(heatBelowWm, input.spacingMm))
  const mean = figure(({ meanSurfaceAboveC }) => meanSurfaceAboveC)
  const boundary = lowerBoundaryOf(input)
  // A boundary with an issue has no temperature to print; the reason goes into `belowTooltip`.
  const lowerTemperature = boundary.issue ? NOT_AVAILABLE : `${formatUpTo(boundary.temperatureC, 1)} °C`
  const explanation = heatFlowExplanation(result)

  const room = `Температура воздуха в помещении = ${formatUpTo(input.airAboveC, 1)} °C`
  const surface = `P↑ = ${heatUp} Вт/м² · Средняя температура поверхности пола = ${mean} °C · Температурная гребёнка = ${figure(surfaceRipple)} °C`
  const below = `T воздуха${input.lowerBoundary === 'ground' ? ' за грунтом' : ''} = ${lowerTemperature} · P↓ = ${heatDown} Вт/м²`
  // Without a result the name is the issue, if there is one, or a general title, so no
  // placeholders are read out.
  return {
    room,
    surface,
    surfaceTooltip: `${explanation} Температурная гребёнка — разница максимальной и минимальной температуры всего профиля наружной поверхности пола, включая покрытие.`,
    below,
    belowTooltip: `${boundary.issue ?? 'Температура воздуха снизу.'} ${explanation}`,
    name: result
      ? `График температуры стяжки. Поверхность пола над подачей ${degrees(result.supplySurfaceC)}, над обраткой ${degrees(result.returnSurfaceC)}. Сверху: ${room}. ${surface}. Снизу: ${below}. ${SECTION_CHART_TEXT}`
      : (issue ?? 'Расчёт температуры поверхности и среднего теплового потока'),
  }
}
