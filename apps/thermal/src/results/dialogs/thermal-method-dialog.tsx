import { climateSource } from '@marlox/climate-selector/climate-source'
import type { EnvelopeInput, EnvelopeResult } from '@marlox/thermal-core'
import { formatFixed, ModalDialog } from '@marlox/ui'

interface ThermalMethodDialogProps {
  /** As it is edited now. */
  input: EnvelopeInput
  result: EnvelopeResult
  onClose: () => void
}

/** With its unit on the same line. */
function resistance(value: number) {
  return <span>{formatFixed(value)} м²·К/Вт</span>
}

/** How the calculator calculates, with the requirements for the construction at hand. */
export function ThermalMethodDialog({ input, result, onClose }: ThermalMethodDialogProps) {
  const required = result.requiredResistance
  return (
    <ModalDialog size="wide" title="Методика расчёта" onClose={onClose}>
      <div className="thermal-prose">
        <p>
          Калькулятор определяет сопротивление теплопередаче, теплопотери, массу и влажностный режим
          многослойных стен, кровель и перекрытий.
        </p>
        <h3>Теплозащита</h3>
        <p>
          R₀ = Rв + ΣRᵢ + Rн. Для однородного слоя Rᵢ = δᵢ/λᵢ. Коэффициент теплопередачи U = 1/R₀. Граничные
          условия зависят от выбранного ограждения.
        </p>
        <p>
          Базовое поэлементное требование: {resistance(required.base)}. Санитарное требование:{' '}
          {resistance(required.sanitary)}. Условный минимум: {resistance(required.conditionalMinimum)}.
          Снижение до условного минимума требует комплексной проверки всего здания.
        </p>
        <h3>Влажностный режим</h3>
        <p>
          Стационарный риск конденсации и помесячный баланс влаги показываются отдельно. При ручном климате
          годовой вывод требует полного набора из 12 температур и парциальных давлений. Допустимое накопление
          зависит от Δw материала.
        </p>
        <p>
          В помесячной модели влажность наружного воздуха ограничена 100%: давление пара не выше насыщения при
          температуре месяца. Исходные средние значения справочника сохраняются. Это расчётное допущение, а не
          изменение нормативных климатических данных.
        </p>
        <p>
          Влажностный разрез рассчитывается до −65 °C. Ниже −40 °C используется расчётная экстраполяция
          формулы (8.9) СП 50; этот участок выходит за её нормативный диапазон.
        </p>
        <h3>Расчётные данные</h3>
        <p>
          СП 50.13330.2024 · Тепловая защита зданий.
          <br />
          {climateSource(input.climate)}
        </p>
        <p>
          Потери через ограждение рассчитываются без проёмов, мостиков холода, инфильтрации и отопительной
          системы. Справочные свойства материалов можно уточнить по паспорту производителя.
        </p>
      </div>
    </ModalDialog>
  )
}
