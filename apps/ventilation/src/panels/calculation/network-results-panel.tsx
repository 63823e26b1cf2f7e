import { classNames } from '@marlox/ui'
import {
  type Clash,
  errorsFirst,
  type FanResult,
  type NetworkDiagnostic,
  type ProjectFile,
  shortId,
  systemOfObject,
  toM3h,
  verdictOf,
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
  const project = useEditor(state => state.project)
  const { result, clashes } = project
  if (!result) return <EmptyInspector calculated />
  return (
    <Panel>
      <Status project={project} />
      <dl className="ui-tiles">
        <div>
          <dt>Общий расход</dt>
          <dd>
            <b>{toM3h(result.totalFlowM3s).toFixed(0)}</b> <small>м³/ч</small>
          </dd>
        </div>
        <div>
          <dt>Потери с запасом</dt>
          <dd>
            <b>{result.requiredPressurePa.toFixed(0)}</b> <small>Па</small>
          </dd>
        </div>
      </dl>
      {result.fanResults.map(fan => (
        <FanCard key={fan.slotId} fan={fan} systemName={systemOfObject(project, fan.slotId)?.name} />
      ))}
      <Diagnostics diagnostics={result.diagnostics} onInspect={onInspect} />
      {clashes.length > 0 && <Clashes clashes={clashes} />}
      <ExportButtons notify={notify} />
    </Panel>
  )
}

function Status({ project }: { project: ProjectFile }) {
  const { iterations, createdAt } = project.result!
  const { tone, reasons } = verdictOf(project)
  const Icon = tone === 'pass' ? CircleCheck : TriangleAlert
  const time = new Date(createdAt).toLocaleTimeString('ru-RU', { hour: '2-digit', minute: '2-digit' })
  return (
    <div role="status" className={classNames('ui-message', `is-${tone}`, styles.titled)}>
      <Icon size={20} aria-hidden />
      <h2>{tone === 'risk' ? 'Нужны исправления' : 'Расчёт выполнен'}</h2>
      <p>{[`${iterations} итерац.`, time, ...reasons].join(' · ')}</p>
    </div>
  )
}

function FanCard({ fan, systemName }: { fan: FanResult; systemName?: string }) {
  return (
    <Card>
      <div className={styles.titled}>
        <Fan size={20} aria-hidden />
        <small>ПОДОБРАННЫЙ ВЕНТИЛЯТОР · DEMO</small>
        <h3>{fan.designation}</h3>
        <p>
          {systemName} · <span>{toM3h(fan.flowM3s).toFixed(0)} м³/ч</span>
        </p>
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
  const problems = errorsFirst(diagnostics).filter(({ level }) => level !== 'info')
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
