/*
 * Draws the layers as bands between an inside and an outside label, in the order of `layers`, with
 * widths that follow their thickness.
 */
import type { EnvelopeResult } from '@marlox/thermal-core'
import { numberFieldText } from '@marlox/ui'
import styles from './construction-strip.module.css'

/**
 * `thicknessMm || 0` turns NaN into 0 before `Math.max`, which would otherwise return NaN. A 0 mm
 * membrane thus grows by 1 and stays visible beside a 200 mm layer that grows by 200.
 */
export function ConstructionStrip({ layers }: Pick<EnvelopeResult, 'layers'>) {
  return (
    <div className={styles.strip}>
      <small>Внутри</small>
      <div className={styles.bands}>
        {layers.map(({ layerId, name, thicknessMm }) => (
          <span
            key={layerId}
            title={`${name}: ${numberFieldText(thicknessMm)} мм`}
            style={{ flexGrow: Math.max(1, thicknessMm || 0) }}
          />
        ))}
      </div>
      <small>Снаружи</small>
    </div>
  )
}
