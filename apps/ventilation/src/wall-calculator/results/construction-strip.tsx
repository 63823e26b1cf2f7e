import type { EnvelopeInput } from '@marlox/thermal-core'
import { numberFieldText } from '@marlox/ui'
import { enabledLayers } from '../engine/working-layers.ts'
import styles from './construction-strip.module.css'

export function ConstructionStrip({ input }: { input: EnvelopeInput }) {
  return (
    <div className={styles.strip}>
      <small>Внутри</small>
      <div className={styles.bands}>
        {enabledLayers(input).map(({ id, name, thicknessMm }) => (
          <span
            key={id}
            title={`${name}: ${numberFieldText(thicknessMm)} мм`}
            style={{ flexGrow: Math.max(1, thicknessMm || 0) }}
          />
        ))}
      </div>
      <small>Снаружи</small>
    </div>
  )
}
