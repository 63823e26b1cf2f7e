/*
 * Shows the heat loss at the given conditions and over the heating season, both per square metre
 * in the large figure and for the whole area below it. The numbers come ready from `result`;
 * nothing is multiplied here, and `input` supplies only the area and the kind of construction.
 */
import { positionCoefficientText } from '@marlox/thermal-core'
import { classNames } from '@marlox/ui'
import type { Calculated } from '../wall-calculation.ts'
import { formatWallNumber } from '../wall-numbers.ts'
import { Tile } from './figures.tsx'
import styles from './results.module.css'

export function HeatLossTab({ input, result }: Calculated) {
  // The text is joined to the closing note after a comma; when it is empty, the note goes straight
  // to its full stop.
  const coefficient = positionCoefficientText(input.kind)
  return (
    <>
      <dl className={classNames('ui-tiles', styles.tiles)}>
        <Tile label="При заданных условиях" value={formatWallNumber(result.heatLossWM2, 1)} unit="Вт/м²">
          Для площади {formatWallNumber(input.areaM2, 1)} м²: {formatWallNumber(result.totalHeatLossW, 0)} Вт
        </Tile>
        <Tile
          label="За отопительный период"
          value={formatWallNumber(result.seasonalEnergyKwhM2, 0)}
          unit="кВт·ч/м²"
        >
          Всего: {formatWallNumber(result.totalSeasonalEnergyKwh, 0)} кВт·ч
        </Tile>
      </dl>
      <p className="ui-note">
        Потери рассчитаны через однородную площадь ограждения без мостиков холода, проёмов и инфильтрации
        {coefficient && `, ${coefficient}`}.
      </p>
    </>
  )
}
