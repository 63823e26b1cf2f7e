import { type EditorTool, wallPresentationOf } from '@marlox/ventilation-core'
import { useEditor } from '../../editor-context.ts'
import styles from './workbench.module.css'

type Hint = [key: string, text: string]

const CAMERA_HINTS: Hint[] = [
  ['MMB', 'орбита'],
  ['RMB', 'панорама'],
  ['SCROLL', 'масштаб'],
]
const SKETCH_HINTS: Hint[] = [['ESC', 'сформировать стены']]
const NETWORK_HINTS: Hint[] = [['SHIFT', 'вертикаль']]
const TOOL_HINTS: Partial<Record<EditorTool, Hint[]>> = {
  select: [
    ['SHIFT', 'добавить'],
    ['ALT', 'убрать'],
  ],
  move: [
    ['CTRL', 'копия окна / проёма'],
    ['TAB', 'сторона размера'],
    ['←/→', 'высота исходника'],
    ['↑/↓', 'вертикаль копии'],
  ],
  wall: [
    ['←/→', 'оси Y/X'],
    ['SHIFT', 'вектор'],
    ['TAB', 'сторона / размер'],
    ['ALT', 'без привязок'],
    ['', 'углы от 30°'],
  ],
  window: [
    ['TAB', 'угол'],
    ['SHIFT', 'высота'],
  ],
  opening: [['TAB', 'угол']],
}

export function NavigationHint() {
  const tool = useEditor(state => state.tool)
  const sketch = useEditor(({ project }) => wallPresentationOf(project.building) === 'sketch')
  const hints = [...CAMERA_HINTS, ...(TOOL_HINTS[tool] ?? NETWORK_HINTS), ...(sketch ? SKETCH_HINTS : [])]
  return (
    <ul className={styles.hint}>
      {hints.map(([key, text]) => (
        <li key={text}>
          {key && <b>{key}</b>} {text}
        </li>
      ))}
    </ul>
  )
}
