import type { MessageKey } from '../language/catalogues.ts'
import { translate } from '../language/translate.ts'
import { DIAGRAM_COLORS, legendSwatch } from './diagram/colors.ts'
import styles from './results-panel.module.css'

function LegendEntry({ background, text }: { background: string; text: MessageKey }) {
  return (
    <li>
      <span className={styles.swatch} style={{ background }} />
      {translate(text)}
    </li>
  )
}

export function ResultLegend({ showMarks }: { showMarks: boolean }) {
  return (
    <ul className={styles.legend}>
      <LegendEntry background={DIAGRAM_COLORS.trim} text="Торцевание" />
      <LegendEntry background={legendSwatch(true)} text="Рабочий остаток" />
      <LegendEntry background={legendSwatch(false)} text="Отход" />
      {showMarks && <LegendEntry background={DIAGRAM_COLORS.cut} text="Пропил" />}
    </ul>
  )
}
