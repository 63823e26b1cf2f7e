import type { InlineComponentKind } from './types.ts'

/** The name and the loss that a new component gets, in the order of the picker. */
export const COMPONENT_KINDS: Record<InlineComponentKind, { name: string; pressureLossPa: number }> = {
  'balancing-damper': { name: 'Регулирующая заслонка', pressureLossPa: 25 },
  'shutoff-damper': { name: 'Запорная заслонка', pressureLossPa: 25 },
  'backdraft-valve': { name: 'Обратный клапан', pressureLossPa: 10 },
  'fire-damper': { name: 'Противопожарный клапан', pressureLossPa: 25 },
  filter: { name: 'Фильтр', pressureLossPa: 80 },
  silencer: { name: 'Шумоглушитель', pressureLossPa: 10 },
  heater: { name: 'Нагреватель', pressureLossPa: 10 },
  cooler: { name: 'Охладитель', pressureLossPa: 10 },
  'flexible-connector': { name: 'Гибкая вставка', pressureLossPa: 10 },
  fan: { name: 'Вентилятор', pressureLossPa: 10 },
  ahu: { name: 'Вентиляционная установка', pressureLossPa: 10 },
  custom: { name: 'Пользовательский элемент', pressureLossPa: 10 },
}

export const COMPONENT_DIMENSIONS_MM = { length: 300, width: 300, height: 300 }
