import { cancelMeasurement } from '../measurement/typed-text.ts'
import { missingWalls, type Studio } from '../studio.ts'
import type { ShortcutAction } from './shortcuts.ts'

export function runShortcut(studio: Studio, action: ShortcutAction): void {
  const { editor, screen, commands } = studio
  if (editor.getState().measurement) cancelMeasurement(studio)
  const { project, setTool } = editor.getState()
  switch (action) {
    case 'select':
      studio.finishDrawing()
      setTool('select')
      break
    case 'wall':
      screen.setState({ buildingPickerOpen: true })
      studio.startWalls()
      break
    case 'window':
    case 'opening': {
      screen.setState({ buildingPickerOpen: true })
      const refusal = missingWalls(project)
      if (refusal) {
        studio.notify(refusal)
        break
      }
      studio.finishDrawing()
      setTool(action)
      break
    }
    case 'underlay':
      studio.chooseUnderlay()
      break
    case 'sectionPlaneSettings':
      commands.execute('sectionPlaneSettings')
      break
    case 'topParallel':
      commands.execute('cameraPreset', 'top-parallel')
      break
    case 'isoPerspective':
      commands.execute('cameraPreset', 'iso-perspective')
      break
    default:
      setTool(action)
  }
}
