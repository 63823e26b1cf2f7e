export function damagedLinkError(): Error {
  return new Error('Ссылка на расчёт повреждена или содержит неполные данные.')
}

/** The service gave no climate for a link that names one. The link itself may be whole, and open later. */
export class MissingClimateError extends Error {}

export function unsupportedLinkError(): Error {
  return new Error('Неподдерживаемая версия ссылки на расчёт.')
}
