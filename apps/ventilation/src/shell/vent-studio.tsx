import { classNames } from '@marlox/ui'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { EditorContext } from '../editor-context.ts'
import { ShortcutsDialog } from './keys/shortcuts-dialog.tsx'
import { StatusBar } from './layout/status-bar.tsx'
import { Toast } from './layout/toast.tsx'
import { ToolRail } from './layout/tool-rail.tsx'
import { TopBar } from './layout/top-bar.tsx'
import { runStudio } from './run-studio.ts'
import { Studio } from './studio.ts'
import { StudioContext } from './studio-context.ts'
import { UnderlayImport } from './underlay/underlay-import.tsx'
import styles from './vent-studio.module.css'
import { WallCalculatorOnDemand } from './wall-calculation/wall-calculator-on-demand.tsx'
import { Workbench } from './workbench/workbench.tsx'

export function VentStudio() {
  const [studio] = useState(() => new Studio())
  const draftRead = useStore(studio.screen, state => state.draftRead)
  useEffect(() => runStudio(studio), [studio])

  return (
    <StudioContext value={studio}>
      <EditorContext value={studio.editor}>
        <div
          className={classNames('ui-page studio', styles.studio)}
          inert={!draftRead}
          onPointerMoveCapture={({ clientX, clientY }) => {
            studio.lastPointer = { clientX, clientY }
          }}
        >
          <TopBar />
          <ToolRail />
          <Workbench />
          <StatusBar />
          <ShortcutsDialog />
          <WallCalculatorOnDemand />
          <UnderlayImport />
          <Toast />
        </div>
      </EditorContext>
    </StudioContext>
  )
}
