import type { EnvelopeInput, EnvelopeResult } from '@marlox/thermal-core'
import { formatGiven, formatUpTo } from '@marlox/ui'
import { constructionNoun } from '../construction-noun.ts'
import { constructionMass } from './construction-mass.ts'

/** What 1 m² of the construction weighs, layer by layer. */
export function MassPanel({ input, result }: { input: EnvelopeInput; result: EnvelopeResult }) {
  const { state, massKgM2, missing } = constructionMass(result)
  const noun = constructionNoun(input.kind)
  const mass = formatUpTo(massKgM2, 1)
  const explanations = {
    complete: `Каждый квадратный метр этой ${noun} весит ${mass} кг с учётом всех включённых слоёв.`,
    partial: 'Полная масса пока не определена. Показана сумма слоёв с известной массой на 1 м².',
    unknown:
      'Итоговая масса пока не определена. Нужны корректные размеры и плотность материалов либо масса на единицу площади для всех включённых слоёв.',
  }
  const density = state === 'complete' ? result.averageDensityKgM3 : undefined
  return (
    <div className="analysis-columns">
      <div className="analysis-explainer">
        <h3>
          {state === 'partial' ? 'Известная масса' : 'Масса'} 1 м² {noun}
        </h3>
        <p className="analysis-large">{mass} кг</p>
        <p>{explanations[state]}</p>
        {missing.length > 0 && (
          <p>
            Не учтена масса: {missing.map(({ name }) => name).join('; ')}. Для мембраны укажите массу 1 м² по
            паспорту; для остальных материалов — плотность.
          </p>
        )}
        <p>Учитываются и облицовочные слои за вентзазором. Отключённые слои не входят в итог.</p>
        <p>
          Средняя плотность: {formatUpTo(density, 0)} кг/м³ — масса, отнесённая к общему объёму конструкции.
        </p>
      </div>
      <table className="ui-table analysis-table">
        <thead>
          <tr>
            <th scope="col">Материал</th>
            <th scope="col" className="is-number">
              Толщина, мм
            </th>
            <th scope="col" className="is-number">
              Масса, кг/м²
            </th>
          </tr>
        </thead>
        <tbody>
          {result.layers.map(layer => (
            <tr key={layer.layerId}>
              <th scope="row">{layer.name}</th>
              <td className="is-number">{formatGiven(layer.thicknessMm)}</td>
              <td className="is-number">{formatUpTo(layer.massPerAreaKgM2, 1)}</td>
            </tr>
          ))}
        </tbody>
        <tfoot>
          <tr>
            <th scope="row">
              {state === 'partial' ? 'Итого по известным слоям на' : 'Итого на'} 1 м² {noun}
            </th>
            <td className="is-number">{formatUpTo(result.actualThicknessMm, 1)}</td>
            <td className="is-number">{mass}</td>
          </tr>
        </tfoot>
      </table>
    </div>
  )
}
