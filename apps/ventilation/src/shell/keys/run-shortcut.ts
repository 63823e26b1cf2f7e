import { cancelMeasurement } from '../measurement/typed-text.ts'
import { hasFormedWalls, type Studio } from '../studio.ts'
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
    case 'opening':
      screen.setState({ buildingPickerOpen: true })
      if (hasFormedWalls(project)) {
        studio.finishDrawing()
        setTool(action)
      } else studio.notify('Сначала сформируйте стены')
      break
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
