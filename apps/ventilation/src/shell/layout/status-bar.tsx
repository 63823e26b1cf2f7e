import { findLevel, wholeMm } from '@marlox/ventilation-core'
import { useEditor } from '../../editor-context.ts'
import styles from './status-bar.module.css'

export function StatusBar() {
  const text = useEditor(({ notice, inferenceLabel }) => [notice, inferenceLabel].filter(Boolean).join(' · '))
  const level = useEditor(({ project }) => findLevel(project, project.activeFloorId))
  const unitSystem = useEditor(state => state.project.settings.unitSystem)
  return (
    <footer className={styles.bar}>
      <span className={styles.status}>{text || 'Готово'}</span>
      <span>
        Уровень: <b>{level?.name}</b>
      </span>
      <span>Z = {wholeMm(level?.elevationM ?? 0)} мм</span>
      <span>{unitSystem.toUpperCase()}</span>
      <span>WebGL2</span>
    </footer>
  )
}
