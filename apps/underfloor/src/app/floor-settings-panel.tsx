/*
 * Arranges ready-made parts into the panel of the working area and holds no state or logic of its
 * own. The parts arrive as nodes, so their behaviour and data stay with the caller.
 */
import type { ReactNode } from 'react'
import { FIELDS_COLUMN_CLASS } from '../build-up/build-up-layer.ts'
import styles from './floor-settings-panel.module.css'

interface FloorSettingsPanelProps {
  title?: string
  primaryControl: ReactNode
  /**
   * Without it no heading is rendered above the fields.
   */
  sectionTitle?: string
  sectionFields: ReactNode
  sectionView: ReactNode
  /**
   * Stands directly in the build-up block after fields and view, without a wrapper, so its own
   * root element takes part in that block's layout.
   */
  sectionFooter: ReactNode
  footer?: ReactNode
}

/** Lays out the working area: the heating on one side, the floor with its drawing on the other. */
export function FloorSettingsPanel({
  title = 'Параметры пола',
  primaryControl,
  sectionTitle,
  sectionFields,
  sectionView,
  sectionFooter,
  footer,
}: FloorSettingsPanelProps) {
  return (
    <section
      className={`ui-panel ${styles.panel}`}
      aria-label="Общие параметры предварительного расчёта тёплого пола"
    >
      <strong className={styles.title}>{title}</strong>
      <div className={styles.content}>
        <div>{primaryControl}</div>
        <div className={styles.buildUp}>
          <div className={`${FIELDS_COLUMN_CLASS} ${styles.fields}`}>
            {sectionTitle && <h2>{sectionTitle}</h2>}
            {sectionFields}
          </div>
          <div className={styles.view}>{sectionView}</div>
          {sectionFooter}
        </div>
      </div>
      {footer}
    </section>
  )
}
