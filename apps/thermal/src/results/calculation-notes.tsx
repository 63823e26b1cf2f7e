import type { EnvelopeDiagnostic, EnvelopeResult } from '@marlox/thermal-core'
import { Disclosure } from '@marlox/ui'
import { CircleX, Info, TriangleAlert } from 'lucide-react'

const LEVELS = {
  error: { tone: 'risk', Icon: CircleX },
  warning: { tone: 'warning', Icon: TriangleAlert },
  info: { tone: 'muted', Icon: Info },
} as const satisfies Record<EnvelopeDiagnostic['level'], object>

/** What the calculation has to say about the construction; it opens by itself when something is wrong. */
export function CalculationNotes({ result: { valid, diagnostics } }: { result: EnvelopeResult }) {
  if (diagnostics.length === 0) return null
  return (
    <div className="ui-panel calculation-notes">
      <Disclosure title={`Примечания к расчёту ${diagnostics.length}`} open={!valid}>
        {diagnostics.map(({ code, level, message, layerId }) => {
          const { tone, Icon } = LEVELS[level]
          return (
            <p key={`${code}-${layerId}-${message}`} className={`ui-tone-${tone}`}>
              <Icon size={15} aria-hidden /> {message}
            </p>
          )
        })}
      </Disclosure>
    </div>
  )
}
