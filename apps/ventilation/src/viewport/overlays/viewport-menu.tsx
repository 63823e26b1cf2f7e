import { MenuItem, PointMenu } from '@marlox/ui'
import { byId, type Underlay, wallPresentationOf } from '@marlox/ventilation-core'
import { useState } from 'react'
import { useStore } from 'zustand'
import { useEditor, useEditorStore } from '../../editor-context.ts'
import type { ContextMenu } from '../input/context-menu.ts'
import { UnderlayHeightDialog } from './underlay-height-dialog.tsx'

/** The right-click menu of an underlay or a wall, and the dialog that it leads to. */
export function ViewportMenu({ menu }: { menu: ContextMenu }) {
  const actions = useEditorStore().getState()
  const target = useStore(menu.target)
  const id = target?.hit.objectId ?? ''
  const underlay = useEditor(({ project }) => byId(project.underlays).get(id))
  const wall = useEditor(({ project }) => byId(project.building?.walls).get(id))
  const sketch = useEditor(({ project }) => wallPresentationOf(project.building) === 'sketch')
  const [lifted, setLifted] = useState<Underlay>()

  return (
    <>
      {target && underlay && (
        <PointMenu label="Подложка" at={target.at} onClose={() => menu.close()}>
          <MenuItem onSelect={() => actions.startUnderlayCalibration(id)}>Задать масштаб</MenuItem>
          <MenuItem disabled={underlay.locked} onSelect={() => setLifted(underlay)}>
            Задать высоту
          </MenuItem>
          <MenuItem onSelect={() => actions.updateUnderlay(id, { locked: !underlay.locked })}>
            {underlay.locked ? 'Разблокировать перемещение' : 'Заблокировать перемещение'}
          </MenuItem>
        </PointMenu>
      )}
      {target && wall && (
        <PointMenu label="Стена" at={target.at} onClose={() => menu.close()}>
          <MenuItem onSelect={() => actions.enterWallSketch(id)}>
            {sketch ? 'Продолжить редактирование' : 'Редактировать стены'}
          </MenuItem>
        </PointMenu>
      )}
      {lifted && <UnderlayHeightDialog underlay={lifted} onClose={() => setLifted(undefined)} />}
    </>
  )
}
