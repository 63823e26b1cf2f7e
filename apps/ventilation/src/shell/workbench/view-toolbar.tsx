import { Button, IconButton } from '@marlox/ui'
import { type SectionPlaneKind, wholeMm } from '@marlox/ventilation-core'
import { ArrowDownToLine, ArrowUpToLine, Maximize, SlidersVertical } from 'lucide-react'
import { useEditor } from '../../editor-context.ts'
import type { CameraView } from '../command-bus.ts'
import { useShortcutLabel, useStudio } from '../studio-context.ts'
import styles from './view-toolbar.module.css'

const VIEWS: [CameraView, string][] = [
  ['iso', 'Изометрия'],
  ['top', 'Сверху'],
  ['front', 'Спереди'],
  ['right', 'Справа'],
]

const PLANE_OFF_COLOR = '#8B949E'
const PLANE_BUTTONS = {
  top: { title: 'Подрезка сверху', color: '#F59E0B', Icon: ArrowUpToLine },
  bottom: { title: 'Подрезка снизу', color: '#38BDF8', Icon: ArrowDownToLine },
}

export function ViewToolbar() {
  const { commands, editor } = useStudio()
  const parallel = useEditor(state => state.viewProjection === 'parallel')
  const volumeMode = useEditor(state => state.volumeMode)
  const adjustingPlanes = useEditor(state => state.sectionPlaneSettings)
  const planesKey = useShortcutLabel('sectionPlaneSettings')
  const { setProjection, setVolumeMode } = editor.getState()
  return (
    <div className={styles.toolbar}>
      <div className={styles.group}>
        <IconButton label="Уместить всё" onClick={() => commands.execute('frame')}>
          <Maximize size={16} aria-hidden />
        </IconButton>
        {VIEWS.map(([view, title]) => (
          <Button key={view} onClick={() => commands.execute('camera', view)}>
            {title}
          </Button>
        ))}
        <hr />
        <Button
          className={styles.projection}
          aria-pressed={parallel}
          onClick={() => setProjection(parallel ? 'perspective' : 'parallel')}
        >
          {parallel ? 'Параллельная' : 'Перспектива'}
        </Button>
        <hr />
        <SectionPlaneButton kind="top" />
        <SectionPlaneButton kind="bottom" />
        <IconButton
          label={`Настройка секущих плоскостей · ${adjustingPlanes ? 'включена' : 'выключена'} · ${planesKey}`}
          aria-pressed={adjustingPlanes}
          onClick={() => commands.execute('sectionPlaneSettings')}
        >
          <SlidersVertical size={16} aria-hidden />
        </IconButton>
      </div>
      <div className={styles.group}>
        <Button aria-pressed={!volumeMode} onClick={() => setVolumeMode(false)}>
          Схема
        </Button>
        <Button aria-pressed={volumeMode} onClick={() => setVolumeMode(true)}>
          3D
        </Button>
        <Button disabled title="Режим потока появится позже">
          Поток
        </Button>
        <Button disabled title="Отображение потерь давления появится позже">
          DP
        </Button>
      </div>
    </div>
  )
}

function SectionPlaneButton({ kind }: { kind: SectionPlaneKind }) {
  const plane = useEditor(state => state.project.sectionPlanes?.[kind])
  const cycleSectionPlane = useEditor(state => state.cycleSectionPlane)
  const { title, color, Icon } = PLANE_BUTTONS[kind]
  const on = plane?.mode === 'clipped'
  const elevation = plane ? ` · ${wholeMm(plane.elevationM)} мм` : ''
  return (
    <IconButton
      label={`${title} · ${on ? 'включено' : 'выключено'}${elevation}`}
      className={on ? styles.clipping : undefined}
      style={{ color: on ? color : PLANE_OFF_COLOR }}
      onClick={() => cycleSectionPlane(kind)}
    >
      <Icon size={16} aria-hidden />
    </IconButton>
  )
}
