/*
 * Shows the mass of one square metre and the mean density as tiles, then the thickness and mass of
 * the separate layers in a table.
 */
import type { EnvelopeResult } from '@marlox/thermal-core'
import { classNames, numberFieldText } from '@marlox/ui'
import { formatWallNumber } from '../wall-numbers.ts'
import { LayerTable, Tile } from './figures.tsx'
import styles from './results.module.css'

/**
 * The rows are not filtered by `excludedFromThermalCalculation`: a layer left out of the thermal
 * figures still has its mass, so it belongs in this table.
 */
export function MassTab({ result }: { result: EnvelopeResult }) {
  return (
    <>
      <dl className={classNames('ui-tiles', styles.tiles)}>
        <Tile label="Масса 1 м²" value={formatWallNumber(result.massPerAreaKgM2, 1)} unit="кг" />
        <Tile label="Средняя плотность" value={formatWallNumber(result.averageDensityKgM3, 0)} unit="кг/м³" />
      </dl>
      <LayerTable
        head={['Слой', 'Толщина', 'Масса']}
        rows={result.layers.map(({ layerId, name, thicknessMm, massPerAreaKgM2 }) => ({
          id: layerId,
          name,
          figures: [`${numberFieldText(thicknessMm)} мм`, `${formatWallNumber(massPerAreaKgM2, 1)} кг/м²`],
        }))}
      />
    </>
  )
}
