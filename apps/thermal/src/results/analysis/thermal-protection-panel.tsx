import type { EnvelopeInput, EnvelopeResult, LayerResult } from '@marlox/thermal-core'
import { formatGiven, formatUpTo, MISSING_VALUE } from '@marlox/ui'
import { linkTo } from '../../library/links.ts'
import { formatResistance } from '../../texts/numbers.ts'
import { surfaceTemperatures } from '../surface-condensation.ts'
import { thermalProtectionVerdict, WITHOUT_BRIDGES } from './thermal-protection-verdict.ts'

const sp50DocumentLink = linkTo('sp-50').url

interface ThermalProtectionPanelProps {
  input: EnvelopeInput
  result: EnvelopeResult
}

/** The resistance against its requirements, the temperature at every layer's face, and what that means. */
export function ThermalProtectionPanel({ input, result }: ThermalProtectionPanelProps) {
  const { valid, thermalResistance, requiredResistance: required } = result
  const resistance = (value: number | undefined) => formatResistance(valid ? value : undefined)
  const figures = [
    ['Получилось R₀', thermalResistance],
    ['Санитарный минимум Rс', required.sanitary],
    ['Базовое требование Rт', required.base],
    ['Минимум при обоснованном снижении', required.conditionalMinimum],
  ] as const
  return (
    <div className="analysis-columns">
      <div className="analysis-explainer">
        <h3>Тепловое сопротивление конструкции</h3>
        <p>
          Чем выше сопротивление, тем меньше тепла проходит через конструкцию при той же разнице температур.
        </p>
        <dl className="analysis-figures">
          {figures.map(([caption, value]) => (
            <div key={caption}>
              <dt>{caption}</dt>
              <dd>{resistance(value)}</dd>
            </div>
          ))}
        </dl>
      </div>
      <TemperatureTable input={input} result={result} />
      <section className="analysis-meaning" aria-label="Пояснение к теплозащите">
        <Meaning input={input} result={result} resistance={resistance} />
      </section>
    </div>
  )
}

function TemperatureTable({ input, result }: ThermalProtectionPanelProps) {
  const { valid, layers } = result
  const boundary = (name: string, temperatureC: number | undefined) => (
    <tr className="is-boundary">
      <th scope="row">{name}</th>
      <td className="is-number">{MISSING_VALUE}</td>
      <td className="is-number">{formatUpTo(temperatureC, 1)}</td>
    </tr>
  )
  return (
    <table className="ui-table analysis-table">
      <caption>
        От помещения к улице. У каждого материала показана температура на его наружной грани. Температура
        поверхности отличается от температуры воздуха.
      </caption>
      <thead>
        <tr>
          <th scope="col">Точка / слой</th>
          <th scope="col" className="is-number">
            R, м²·К/Вт
          </th>
          <th scope="col" className="is-number">
            Температура, °C
          </th>
        </tr>
      </thead>
      <tbody>
        {boundary('Воздух внутри помещения', input.insideTemperatureC)}
        {boundary(
          'Внутренняя поверхность конструкции',
          valid ? surfaceTemperatures(result).insideC : undefined,
        )}
        {layers.map(layer => (
          <tr key={layer.layerId}>
            <th scope="row">
              {layer.name}
              <small>{faceNote(layer)}</small>
            </th>
            <td className="is-number">{formatUpTo(valid ? layer.thermalResistance : undefined, 3)}</td>
            <td className="is-number">{formatUpTo(valid ? layer.temperatureOutsideC : undefined, 1)}</td>
          </tr>
        ))}
        {boundary('Воздух снаружи', input.outsideTemperatureC)}
      </tbody>
    </table>
  )
}

function faceNote({ excludedFromThermalCalculation, temperatureOutsideC }: LayerResult): string {
  if (!excludedFromThermalCalculation) return 'Наружная грань слоя'
  return temperatureOutsideC === undefined
    ? 'За вентзазором: температура не рассчитывается'
    : 'Наружный воздух в вентзазоре'
}

interface MeaningProps extends ThermalProtectionPanelProps {
  resistance: (value: number | undefined) => string
}

function Meaning({ input, result, resistance }: MeaningProps) {
  const { thermalResistance, requiredResistance: required } = result
  const { climate } = input
  const verdict = thermalProtectionVerdict(result)
  const document = 'СП 50.13330.2024, пп. 5.2, 5.4, 5.7'
  return (
    <>
      <h3>Что означает результат</h3>
      <p className={`analysis-verdict is-${verdict.tone}`}>{verdict.text}</p>
      <p>
        <b>Общее сопротивление R₀ — {resistance(thermalResistance)}.</b> Оно учитывает включённые в
        теплозащиту слои и теплообмен на обеих поверхностях, {WITHOUT_BRIDGES}. Поэтому сумма R материалов в
        таблице меньше общего R₀. Вентилируемая прослойка считается наружным воздухом с заданной температурой
        и влажностью. Слои за ней в тепловом и влажностном расчёте не участвуют, но их физическая масса
        учитывается.
      </p>
      <p>
        <b>Санитарное требование</b> ограничивает разницу между температурой воздуха в помещении и внутренней
        поверхности. Дополнительно поверхность, включая углы и теплопроводные включения, проверяют на
        температуру не ниже точки росы — порога появления конденсата. Выполнение Rс само по себе не
        подтверждает отсутствие конденсации внутри слоёв.
      </p>
      <p>
        <b>Базовое требование Rт</b> задаёт уровень теплозащиты для выбранного типа ограждения и климата
        отопительного периода. В этом расчёте нормируемое поэлементное требование Rэ равно базовому:{' '}
        <b>{resistance(required.element)}</b>.
      </p>
      <p>
        <b>Возможность снижения.</b> Нижняя граница составляет{' '}
        {formatUpTo(required.conditionalCoefficient * 100, 0)} % от базового значения:{' '}
        <b>{resistance(required.conditionalMinimum)}</b>. Это условная граница для решения, подтверждённого
        расчётом всего здания; автоматически вместо Rэ она не применяется. Санитарные требования при этом
        сохраняются.
      </p>
      <p className="ui-note">
        Требования приведены как для жилых зданий, для пункта «{climate.locality}» при{' '}
        {formatGiven(input.insideTemperatureC)} °C внутри. Для детских и лечебных учреждений введите в
        параметрах климата отопительный период со средней суточной температурой не выше +10 °C. Санитарный
        минимум использует холодную пятидневку ({formatGiven(climate.coldFiveDayC)} °C); температуры в таблице
        соответствуют выбранным условиям графика: снаружи {formatGiven(input.outsideTemperatureC)} °C.
      </p>
      <p className="ui-note">
        Основание:{' '}
        {sp50DocumentLink ? (
          <a href={sp50DocumentLink} target="_blank" rel="noreferrer">
            {document}
          </a>
        ) : (
          document
        )}
        . Здесь проверяется выбранная конструкция; расчёт расхода энергии всего здания не выполняется.
      </p>
    </>
  )
}
