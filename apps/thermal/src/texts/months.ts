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

/** Names a month of the moisture history, counted from its start. */
export function historyMonthLabel(month: number): string {
  if (month === 0) return 'Начало расчёта'
  return `${monthNames[(month - 1) % 12]} · ${Math.ceil(month / 12)}-й год`
}
