/** By the status numbers of the compiled module, which go on after those of the section. */
export const SELECTION_MESSAGES = {
  11: 'Введите положительную требуемую мощность P.',
  12: 'Введите положительную площадь контура для сравнения потерь давления.',
  13: 'Не найден допустимый вариант.',
  14: 'Не удалось определить температуры воды.',
  15: 'Температурная гребёнка превышает допустимую.',
  16: 'Не удалось рассчитать гидравлику: проверьте площадь контура и температуру воды.',
  17: 'При фиксированной подаче требуемая мощность не обеспечивается.',
  18: 'Подбор температуры поверхности не достиг точности 0,01 °C.',
  19: 'Потери давления в трубе контура превышают 25 кПа, включая повороты.',
  20: 'Для такой мощности вода едва теплее пола: остывая в контуре, она не даст помещению нужного тепла.',
} as const

export function refusedSelection(message: string): string {
  return `${message} Подтверждённые параметры сохранены.`
}

const NO_VARIANT = 'Не найден вариант, обеспечивающий P с выбранными фиксированными параметрами.'

export function noVariantFound(reason: string): string {
  return refusedSelection(`${NO_VARIANT} ${reason}`)
}

/** Whether an issue says that no variant was found, so that more of them might help. */
export function isLackOfVariants(issue: string | undefined): boolean {
  return issue?.startsWith(NO_VARIANT) === true
}
