import { counted } from '@marlox/ui'
import { byId } from '@marlox/ventilation-core'
import { useEditor } from '../../editor-context.ts'
import styles from './workbench.module.css'

export function ModelBadge() {
  const { systems, activeSystemId, segments, nodes } = useEditor(state => state.project)
  const system = byId(systems).get(activeSystemId) ?? systems.at(-1)
  const ducts = segments.filter(({ systemId }) => systemId === activeSystemId)
  const points = nodes.filter(({ systemId, kind }) => systemId === activeSystemId && kind !== 'junction')
  return (
    <div className={styles.badge}>
      <i style={{ background: system?.color }} />
      <b>{system?.name}</b>
      <small>
        {counted(ducts.length, 'участок', 'участка', 'участков')} ·{' '}
        {counted(points.length, 'точка', 'точки', 'точек')}
      </small>
    </div>
  )
}
