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
