import { findLevel, wholeMm } from '@marlox/ventilation-core'
import { useEditor } from '../../editor-context.ts'
import styles from './status-bar.module.css'

export function StatusBar() {
  const label = useEditor(state => state.inferenceLabel)
  const level = useEditor(({ project }) => findLevel(project, project.activeFloorId))
  const unitSystem = useEditor(state => state.project.settings.unitSystem)
  return (
    <footer className={styles.bar}>
      <span className={styles.status}>{label || 'Готово'}</span>
      <span>
        Уровень: <b>{level?.name}</b>
      </span>
      <span>Z = {wholeMm(level?.elevationM ?? 0)} мм</span>
      <span>{unitSystem.toUpperCase()}</span>
      <span>WebGL2</span>
    </footer>
  )
}
