import { classNames } from '@marlox/ui'
import { StudioViewport } from '../../viewport/studio-viewport.tsx'
import { MeasurementField } from '../measurement/measurement-field.tsx'
import { useStudio } from '../studio-context.ts'
import { BuildingPicker } from './building-picker.tsx'
import { ModelBadge } from './model-badge.tsx'
import { NavigationHint } from './navigation-hint.tsx'
import { SidePanel } from './side-panel.tsx'
import { ViewToolbar } from './view-toolbar.tsx'
import styles from './workbench.module.css'

/** The viewport, and everything that lies over it. Opening the side panel doesn't shift the picture. */
export function Workbench() {
  const { commands } = useStudio()
  return (
    <main className={classNames('workbench', styles.workbench)}>
      <div className={styles.canvas} onPointerDownCapture={leaveFocusedControl}>
        <StudioViewport commands={commands} />
      </div>
      <div className={styles.overlays}>
        <ViewToolbar />
        <BuildingPicker />
        <div className={styles.readouts}>
          <ModelBadge />
          <MeasurementField />
        </div>
        <NavigationHint />
      </div>
      <SidePanel />
    </main>
  )
}

/** A field commits when it is left, and must do so before the press selects another object. */
function leaveFocusedControl({ currentTarget }: { currentTarget: HTMLElement }): void {
  const focused = document.activeElement
  if (focused instanceof HTMLElement && !currentTarget.contains(focused)) focused.blur()
}
