/*
 * Lists the levels by elevation and lets the user add, activate, rename, raise or lower and delete
 * them. The panel owns the order, while each card writes straight to the editor store. Accepted
 * heights are stored while they are typed, so the panel sorts by the elevations remembered when
 * the list got the focus, and by the stored ones otherwise.
 */
import { IconButton, oncePerPress, parseNumberField } from '@marlox/ui'
import { type ActionResult, byId, isBaseLevel, type Level, wholeMm } from '@marlox/ventilation-core'
import { Layers, Plus, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useEditor, useEditorStore } from '../../editor-context.ts'
import { CommitInput } from '../controls/commit-input.tsx'
import { IconControl } from '../controls/icon-control.tsx'
import { type Notifying, Panel, PanelTitle } from '../controls/panel-parts.tsx'
import { reportRefusal } from '../controls/report-refusal.ts'
import styles from './lists.module.css'

export function LevelsPanel({ notify }: Notifying) {
  const levels = useEditor(state => state.project.floors)
  const addLayer = useEditor(state => state.addLayer)
  // A level on the way to its new height must not wander through the list under the hand.
  const [entered, setEntered] = useState<Level[]>()
  // A level that was not there when the focus came in has no remembered elevation, so its current
  // one counts.
  const heightM = (level: Level) => (byId(entered).get(level.id) ?? level).elevationM

  function add() {
    addLayer()
    notify('Новый уровень создан и сделан активным')
  }

  return (
    <Panel>
      <PanelTitle icon={Layers} title="Уровни модели" note="Рабочие плоскости по высоте Z">
        <IconButton label="Добавить уровень" {...oncePerPress(add)}>
          <Plus size={17} aria-hidden />
        </IconButton>
      </PanelTitle>
      <ul
        className={styles.list}
        onFocus={() => setEntered(entered ?? levels)}
        onBlur={() => setEntered(undefined)}
      >
        {levels
          .toSorted((first, second) => heightM(first) - heightM(second))
          .map(level => (
            <LevelCard key={level.id} level={level} notify={notify} />
          ))}
      </ul>
    </Panel>
  )
}

function LevelCard({ level, notify }: Notifying & { level: Level }) {
  // The actions are taken from the state at render, without a subscription; the one subscription
  // here tells whether this level is active.
  const { setActiveLayer, updateLayer, removeLayer } = useEditorStore().getState()
  const active = useEditor(state => state.project.activeFloorId === level.id)
  // The base level keeps its name and height: both inputs are disabled, and the delete button is
  // left out. It can still be made active.
  const base = isBaseLevel(level)

  // Takes millimetres and stores metres, so 3000 becomes 3. A refusal by updateLayer is returned
  // unchanged and reaches CommitInput in the same way as the two made here.
  function lift(elevationMm: number): ActionResult {
    // Has to come first: NaN is not a safe integer either and would get the message about whole
    // millimetres.
    if (Number.isNaN(elevationMm))
      return { ok: false, message: 'Высота уровня должна быть числом в миллиметрах' }
    // Refuses fractions such as 3000.5, and also 9e99, which is whole but too large to be held
    // exactly.
    if (!Number.isSafeInteger(elevationMm))
      return { ok: false, message: 'Высота уровня указывается целыми миллиметрами' }
    return updateLayer(level.id, { elevationM: elevationMm / 1000 })
  }

  // The radio listens to clicks and not to changes, because a click on the level that is already
  // active changes nothing in the input, yet must still reach setActiveLayer.
  return (
    <li className={styles.level} data-active={active} data-base={base}>
      <input
        type="radio"
        name="active-layer"
        checked={active}
        title={active ? 'Активный уровень' : 'Сделать активным'}
        aria-label={active ? 'Активный уровень' : `Сделать активным уровень ${level.name}`}
        readOnly
        onClick={() => setActiveLayer(level.id)}
      />
      <CommitInput
        label="Название уровня"
        disabled={base}
        value={level.name}
        store={name => updateLayer(level.id, { name })}
        onRefused={notify}
      />
      <CommitInput
        label="Высота уровня в миллиметрах"
        numeric
        disabled={base}
        value={String(wholeMm(level.elevationM))}
        store={text => lift(parseNumberField(text))}
        onRefused={notify}
      />
      <span className="ui-unit">мм</span>
      {!base && (
        <IconControl
          label="Удалить уровень"
          destructive
          {...oncePerPress(() => reportRefusal(removeLayer(level.id), notify))}
        >
          <Trash2 size={13} aria-hidden />
        </IconControl>
      )}
    </li>
  )
}
