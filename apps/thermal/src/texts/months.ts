const monthNames = [
  'январь',
  'февраль',
  'март',
  'апрель',
  'май',
  'июнь',
  'июль',
  'август',
  'сентябрь',
  'октябрь',
  'ноябрь',
  'декабрь',
] as const

export const monthShortNames = [
  'Янв',
  'Фев',
  'Мар',
  'Апр',
  'Май',
  'Июн',
  'Июл',
  'Авг',
  'Сен',
  'Окт',
  'Ноя',
  'Дек',
] as const

/** The moisture history chart: its drawing, and the plot in it that 60 months fill from left to right. */
export const historyChartBox = {
  width: 700,
  height: 250,
  plotX: 58,
  plotWidth: 614,
  plotTop: 30,
  baseline: 204,
  months: 60,
} as const

export function historyMonthX(month: number): number {
  return historyChartBox.plotX + (month / historyChartBox.months) * historyChartBox.plotWidth
}

export function historyValueY(value: number, scaleTop: number): number {
  const { baseline, plotTop } = historyChartBox
  return baseline - (value / scaleTop) * (baseline - plotTop)
}

/** Names a month of the moisture history, counted from its start. */
export function historyMonthLabel(month: number): string {
  if (month === 0) return 'Начало расчёта'
  return `${monthNames[(month - 1) % 12]} · ${Math.ceil(month / 12)}-й год`
}
