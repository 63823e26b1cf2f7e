import { classNames } from '@marlox/ui'
import {
  activeScenario,
  type CalculationResult,
  type Clash,
  exceedsVelocityLimit,
  type FanResult,
  type NetworkDiagnostic,
  shortId,
  toM3h,
} from '@marlox/ventilation-core'
import { CircleCheck, Fan, LocateFixed, TriangleAlert } from 'lucide-react'
import { useEditor } from '../../editor-context.ts'
import { Card, Figures, type Notifying, Panel } from '../controls/panel-parts.tsx'
import { EmptyInspector } from '../controls/placeholders.tsx'
import { ExportButtons } from './export-buttons.tsx'
import styles from './results.module.css'

const LISTED_DIAGNOSTICS = 5
const LISTED_CLASHES = 4

interface Inspecting {
  onInspect: (objectId: string) => void
}

export function NetworkResultsPanel({ notify, onInspect }: Notifying & Inspecting) {
  const result = useEditor(state => state.project.result)
  const clashes = useEditor(state => state.project.clashes)
  if (!result) return <EmptyInspector calculated />
  return (
    <Panel>
      <Status result={result} clashing={clashes.length > 0} />
      <dl className="ui-tiles">
        <div>
          <dt>Общий расход</dt>
          <dd>
            <b>{toM3h(result.totalFlowM3s).toFixed(0)}</b> <small>м³/ч</small>
          </dd>
        </div>
        <div>
          <dt>Потери сети</dt>
          <dd>
            <b>{result.requiredPressurePa.toFixed(0)}</b> <small>Па</small>
          </dd>
        </div>
      </dl>
      {result.fanResults.map(fan => (
        <FanCard key={fan.slotId} fan={fan} />
      ))}
      <Diagnostics diagnostics={result.diagnostics} onInspect={onInspect} />
      {clashes.length > 0 && <Clashes clashes={clashes} />}
      <ExportButtons notify={notify} />
    </Panel>
  )
}

/**
 * A network that is calculated but cannot be mounted must not look finished, nor one whose air is too fast: only a
 * fixed duct makes that an error.
 */
function Status({ result, clashing }: { result: CalculationResult; clashing: boolean }) {
  const { converged, iterations, createdAt } = result
  const scenario = useEditor(state => activeScenario(state.project))
  const tooFast = result.segmentResults.some(duct => exceedsVelocityLimit(duct, scenario))
  const tone = !converged ? 'is-risk' : clashing || tooFast ? 'is-warning' : 'is-pass'
  const Icon = tone === 'is-pass' ? CircleCheck : TriangleAlert
  const time = new Date(createdAt).toLocaleTimeString('ru-RU', { hour: '2-digit', minute: '2-digit' })
  return (
    <div role="status" className={classNames('ui-message', tone, styles.titled)}>
      <Icon size={20} aria-hidden />
      <h2>{converged ? 'Расчёт выполнен' : 'Нужны исправления'}</h2>
      <p>
        {iterations} итерац. · {time}
        {tooFast && ' · скорость выше допустимой'}
        {clashing && ' · есть коллизии'}
      </p>
    </div>
  )
}

function FanCard({ fan }: { fan: FanResult }) {
  return (
    <Card>
      <div className={styles.titled}>
        <Fan size={20} aria-hidden />
        <small>ПОДОБРАННЫЙ ВЕНТИЛЯТОР · DEMO</small>
        <h3>{fan.designation}</h3>
      </div>
      <Figures
        rows={[
          ['Частота', `${(fan.speedRatio * 100).toFixed(0)} %`],
          ['Давление', `${fan.pressurePa.toFixed(0)} Па`],
          ['Мощность', `${fan.powerW.toFixed(0)} Вт`],
        ]}
      />
    </Card>
  )
}

function Diagnostics({ diagnostics, onInspect }: Inspecting & { diagnostics: NetworkDiagnostic[] }) {
  const { error = [], warning = [] } = Object.groupBy(diagnostics, ({ level }) => level)
  const problems = [...error, ...warning]
  if (problems.length === 0) return null
  return (
    <section className={styles.problems}>
      <h3>
        Диагностика <small>{problems.length}</small>
      </h3>
      {problems.slice(0, LISTED_DIAGNOSTICS).map(({ level, message, objectId }, index) => (
        <button
          // biome-ignore lint/suspicious/noArrayIndexKey: diagnostics have no ids, and two may be alike
          key={index}
          type="button"
          className={classNames('ui-message', level === 'error' ? 'is-risk' : 'is-warning', styles.problem)}
          disabled={objectId === undefined}
          onClick={() => onInspect(objectId!)}
        >
          <TriangleAlert size={15} aria-hidden />
          <span>{message}</span>
          {objectId !== undefined && <LocateFixed size={15} aria-hidden />}
        </button>
      ))}
    </section>
  )
}

function Clashes({ clashes }: { clashes: Clash[] }) {
  return (
    <section className={styles.problems}>
      <h3>
        Коллизии <small>{clashes.length}</small>
      </h3>
      {clashes.slice(0, LISTED_CLASHES).map(({ id, firstObjectId, secondObjectId }) => (
        <p key={id} className={classNames('ui-message is-risk', styles.problem)}>
          <TriangleAlert size={15} aria-hidden />
          <span>
            {shortId(firstObjectId)} / {shortId(secondObjectId)}
          </span>
        </p>
      ))}
    </section>
  )
}
