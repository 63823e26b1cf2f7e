export function damagedLinkError(): Error {
  return new Error('Ссылка на расчёт повреждена или содержит неполные данные.')
}

export function unsupportedLinkError(): Error {
  return new Error('Неподдерживаемая версия ссылки на расчёт.')
}
