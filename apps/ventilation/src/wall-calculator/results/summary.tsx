/*
 * Shows the four main figures as tiles: resistance, mass, thickness and heat loss, with a second
 * line under them. When `stale` is set, a status message says that they belong to the previous
 * calculation, the tiles are dimmed and the resistance loses its verdict.
 */
import type { EnvelopeResult } from '@marlox/thermal-core'
import { classNames, counted } from '@marlox/ui'
import { resistanceVerdict } from '../engine/verdicts.ts'
import { formatWallNumber } from '../wall-numbers.ts'
import { Tile } from './figures.tsx'
import styles from './results.module.css'

/** `stale`: the result is not that of the input, which has errors and so no verdict. */
export function Summary({ result, stale }: { result: EnvelopeResult; stale: boolean }) {
  // Worked out for a stale result as well, but then neither the title nor the tone is rendered.
  const { title, tone } = resistanceVerdict(result)
  // Compared with `undefined` below and not tested for truth, so a mass of 0 is still printed as a
  // figure with its density. Only a missing one asks for the density.
  const { massPerAreaKgM2: mass } = result
  return (
    <section aria-label="Основные результаты" className={styles.summary}>
      {stale && (
        <p role="status" className="ui-message is-warning">
          Показан предыдущий расчёт: исправьте поля с ошибками.
        </p>
      )}
      <dl className={classNames('ui-tiles', styles.tiles, stale && styles.stale)}>
        <Tile label="Сопротивление" value={formatWallNumber(result.thermalResistance)} unit="м²·К/Вт">
          {!stale && <strong className={`ui-tone-${tone}`}>{title}</strong>}
        </Tile>
        <Tile label="Масса" value={formatWallNumber(mass, 1)} unit="кг/м²">
          {mass === undefined
            ? 'Нужна плотность'
            : `≈ ${formatWallNumber(result.averageDensityKgM3, 0)} кг/м³`}
        </Tile>
        <Tile label="Толщина состава" value={formatWallNumber(result.actualThicknessMm, 0)} unit="мм">
          {counted(result.layers.length, 'слой', 'слоя', 'слоёв')}
        </Tile>
        <Tile label="Теплопотери" value={formatWallNumber(result.heatLossWM2, 1)} unit="Вт/м²">
          {formatWallNumber(result.seasonalEnergyKwhM2, 0)} кВт·ч/м² за сезон
        </Tile>
      </dl>
    </section>
  )
}
