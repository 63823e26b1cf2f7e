/*
 * Shows how well the construction holds heat: the temperature chart, its resistance beside the
 * required ones, and a table of the layers. It passes no verdict and only sets the figures side by
 * side.
 */
import type { Calculated } from '../wall-calculation.ts'
import { formatWallNumber } from '../wall-numbers.ts'
import { FigureLines, LayerTable } from './figures.tsx'
import { WallTemperatureChart } from './wall-temperature-chart.tsx'

export function ProtectionTab({ input, result }: Calculated) {
  // The coefficient belongs to the conditional minimum and is printed in the label of that line,
  // so the two must come from the same result.
  const { sanitary, element, conditionalMinimum, conditionalCoefficient } = result.requiredResistance
  // Uses the default precision of `formatWallNumber`, while the layer table asks for three digits,
  // where thin layers would otherwise show little.
  const resistance = (value?: number) => `${formatWallNumber(value)} м²·К/Вт`
  return (
    <>
      <WallTemperatureChart input={input} result={result} />
      <FigureLines
        lines={[
          ['Сопротивление конструкции', resistance(result.thermalResistance)],
          ['Санитарное требование', resistance(sanitary)],
          ['Поэлементное, mр = 1', resistance(element)],
          [
            `Условный минимум, mр = ${formatWallNumber(conditionalCoefficient)}`,
            resistance(conditionalMinimum),
          ],
        ]}
      />
      <p className="ui-note">
        Снижение до условного минимума допустимо только после проверки комплексного требования к зданию; без
        данных всего здания применяется mр = 1.
      </p>
      <LayerTable
        head={['Слой', 'R', 'T нар.']}
        rows={result.layers.map(layer => ({
          id: layer.layerId,
          name: (
            <>
              {layer.name} {layer.excludedFromThermalCalculation && <small>за вентзазором</small>}
            </>
          ),
          figures: [
            formatWallNumber(layer.thermalResistance, 3),
            `${formatWallNumber(layer.temperatureOutsideC, 1)}°`,
          ],
        }))}
      />
    </>
  )
}
