/*
 * Lists the messages of a calculation under one heading, with an icon and a tone class looked up
 * by the level of the message.
 */
import type { EnvelopeDiagnostic } from '@marlox/thermal-core'
import { CircleX, Info, TriangleAlert } from 'lucide-react'
import styles from './results.module.css'

/**
 * `name` becomes the accessible label of the icon, so the level is not told by colour alone. A
 * level added to the diagnostics needs an entry here, or the destructuring in the list throws.
 */
const LEVELS = {
  error: { Icon: CircleX, name: 'Ошибка', className: 'ui-tone-risk' },
  warning: { Icon: TriangleAlert, name: 'Предупреждение', className: 'ui-tone-warning' },
  info: { Icon: Info, name: 'Примечание', className: 'ui-tone-muted' },
}

export function DiagnosticsList({ diagnostics }: { diagnostics: EnvelopeDiagnostic[] }) {
  // Without messages the heading is left out too.
  if (diagnostics.length === 0) return null
  return (
    <section className={styles.diagnostics}>
      <h3>Проверка исходных данных</h3>
      <ul>
        {diagnostics.map(({ layerId, level, message }) => {
          const { Icon, name, className } = LEVELS[level]
          return (
            <li key={`${layerId} ${message}`} className={className}>
              <Icon size={15} role="img" aria-label={name} />
              {message}
            </li>
          )
        })}
      </ul>
    </section>
  )
}
