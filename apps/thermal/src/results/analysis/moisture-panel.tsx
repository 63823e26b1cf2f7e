import {
  buildSeasonalDetails,
  type EnvelopeInput,
  type EnvelopeResult,
  type SeasonalBoundary,
  type SeasonalDetails,
  type SeasonalLayer,
} from '@marlox/thermal-core'
import { formatUpTo } from '@marlox/ui'
import { type ReactNode, useMemo } from 'react'
import { constructionNoun } from '../construction-noun.ts'
import { innerSurfaceCheck, type SurfaceCondensation } from '../surface-condensation.ts'

interface MoisturePanelProps {
  input: EnvelopeInput
  result: EnvelopeResult
  /** As the calculation prepared them; without them the panel prepares them itself. */
  prepared?: SeasonalDetails
}

/** Whether the inner surface stays dry, and what moisture the year leaves in each layer and between them. */
export function MoisturePanel({ input, result, prepared }: MoisturePanelProps) {
  const details = useMemo(() => prepared ?? buildSeasonalDetails(input, result), [input, result, prepared])
  return (
    <section className="analysis-moisture" aria-label="Влажность поверхности, слоёв и границ">
      <SurfaceSummary kind={input.kind} check={innerSurfaceCheck(input, result)} />
      <h3>Влажность по слоям</h3>
      {!details.available && (
        <p className="ui-message is-warning">
          Послойная проверка недоступна: нужны корректные данные конструкции и помесячного климата.
        </p>
      )}
      <div className="analysis-scroll">
        <table className="ui-table analysis-table">
          <thead>
            <tr>
              <th scope="col">Слой / граница</th>
              <th scope="col" className="is-number">
                Прирост влажности по массе, %
              </th>
              <th scope="col" className="is-number">
                Допустимый прирост Δw по массе, %
              </th>
              <th scope="col" className="is-number">
                Влагонакопление, кг/(м²·год)
              </th>
            </tr>
          </thead>
          <tbody>{moistureRows(details)}</tbody>
        </table>
      </div>
    </section>
  )
}

const SURFACE_STATES: Readonly<Record<SurfaceCondensation['tone'], string>> = {
  safe: 'Нет',
  warning: 'Опасный режим',
  danger: 'Есть',
  unavailable: 'Нет данных',
}

function SurfaceSummary({ kind, check }: Pick<EnvelopeInput, 'kind'> & { check: SurfaceCondensation }) {
  const heading = `Внутренняя поверхность ${constructionNoun(kind)}`
  return (
    <section className="analysis-surface" aria-label={heading}>
      <h3>{heading}</h3>
      <dl>
        <dt>Конденсация на поверхности</dt>
        <dd className={`analysis-surface-state is-${check.tone}`} title={check.label}>
          {SURFACE_STATES[check.tone]}
        </dd>
      </dl>
    </section>
  )
}

/** The layers from the inside out, with each wetted boundary between its neighbours. */
function moistureRows({ layers, boundaries }: SeasonalDetails): ReactNode[] {
  return [
    ...layers.map(layer => ({
      place: layer.layerIndex,
      row: <LayerMoisture key={layer.id} layer={layer} />,
    })),
    ...boundaries.map(boundary => ({
      place: boundary.index - 0.5,
      row: <BoundaryMoisture key={`boundary-${boundary.index}`} boundary={boundary} />,
    })),
  ]
    .sort((a, b) => a.place - b.place)
    .map(({ row }) => row)
}

function LayerMoisture({ layer }: { layer: SeasonalLayer }) {
  return (
    <tr>
      <th scope="row">
        {layer.name}
        {layer.composite && <small>Контроль: {layer.controllingMaterial ?? 'компонент не определён'}</small>}
      </th>
      <MoistureFigures entry={layer} />
    </tr>
  )
}

function BoundaryMoisture({ boundary }: { boundary: SeasonalBoundary }) {
  return (
    <tr className="is-boundary">
      <th scope="row">
        <small>Увлажняемая граница</small>
        {boundary.name}
        <small>По расчётной массе соседних слоёв</small>
      </th>
      <MoistureFigures entry={boundary} missingMaterials={boundary.missingMaterials} />
    </tr>
  )
}

interface MoistureFiguresProps {
  entry: Pick<
    SeasonalLayer,
    'increasePct' | 'storageKgM2' | 'limitPct' | 'annualAccumulationKgM2' | 'assessment'
  >
  missingMaterials?: string[]
}

/** Moisture that a year may add and that still counts as none, kg/m². */
const NEGLIGIBLE_KG_M2 = 0.001

function MoistureFigures({ entry, missingMaterials = [] }: MoistureFiguresProps) {
  const { increasePct, storageKgM2, limitPct, annualAccumulationKgM2, assessment } = entry
  const accumulates =
    annualAccumulationKgM2 !== undefined && (annualAccumulationKgM2 > NEGLIGIBLE_KG_M2 ? 'is-wet' : 'is-dry')
  return (
    <>
      <td className="is-number">
        <span className={assessment === 'risk' ? 'is-warning' : undefined}>{formatUpTo(increasePct, 2)}</span>
        {storageKgM2 !== undefined && <small>{formatUpTo(storageKgM2, 3)} кг/м²</small>}
      </td>
      <td className="is-number">
        {formatUpTo(limitPct, 2)}
        {limitPct === undefined && <small>Предел неизвестен</small>}
        {assessment === 'insufficient-data' && (
          <small className="is-warning">
            {['Не проверено', missingMaterials.join('; ')].filter(Boolean).join(': ')}
          </small>
        )}
      </td>
      <td className="is-number">
        <span className={accumulates || undefined}>{formatUpTo(annualAccumulationKgM2, 3)}</span>
      </td>
    </>
  )
}
