import {
  buildEnvelopeProfile,
  buildPressurePlot,
  type EnvelopeAnalysis,
  type EnvelopeInput,
  type EnvelopeResult,
} from '@marlox/thermal-core'
import { formatFixed } from '@marlox/ui'
import { useId, useMemo, useState } from 'react'
import { MaterialHatchPatterns } from '../../library/material-hatch-patterns.tsx'
import { formatMillimetres } from '../../texts/numbers.ts'
import { type MoistureVerdict, moistureVerdict, verdictInWords } from '../moisture-verdict.ts'
import { resistanceGauge } from '../resistance-gauge.ts'
import { innerSurfaceCheck } from '../surface-condensation.ts'
import { DiagramSurface } from './diagram-surface.tsx'
import { DrawingButton } from './drawing-button.tsx'
import { SectionLayer } from './layer-band.tsx'
import { ResistanceScale, ResistanceTooltip } from './resistance-scale.tsx'
import { layerBands, markerPlaces, temperatureScale } from './scales.ts'
import { SectionCurves } from './section-curves.tsx'
import { AirReadings, SurfaceReadings } from './surface-readings.tsx'

interface EnvelopeDiagramProps {
  /** The construction that the result belongs to. */
  input: EnvelopeInput
  result: EnvelopeResult
  /** What the calculation prepared for the drawing; without it the drawing prepares it itself. */
  analysis?: Pick<EnvelopeAnalysis, 'profile' | 'pressurePlot'>
  onChooseLayer: (layerId: string) => void
  onHighlight: (layerId: string | undefined) => void
  onOpenMoisture: () => void
  onOpenThermal: () => void
}

/** The construction in section, from the room to the outside, with what heat and vapour do in it. */
export function EnvelopeDiagram({
  input,
  result,
  analysis,
  onChooseLayer,
  onHighlight,
  onOpenMoisture,
  onOpenThermal,
}: EnvelopeDiagramProps) {
  const hatchPrefix = `material-hatch-${useId().replace(/[^\w-]/g, '')}`
  const [explained, setExplained] = useState(false)
  const { profile, pressurePlot } = useMemo(() => {
    if (analysis) return analysis
    const built = buildEnvelopeProfile(input, result)
    return { profile: built, pressurePlot: buildPressurePlot(built) }
  }, [input, result, analysis])

  const required = result.requiredResistance
  const resistance = result.valid ? result.thermalResistance : undefined
  const gauge = resistanceGauge(
    resistance,
    required.sanitary,
    required.base,
    required.conditionalMinimum,
    result.certainResistance,
  )
  const temperatureY = temperatureScale(input.insideTemperatureC, input.outsideTemperatureC)
  const bands = layerBands(input.layers)
  const markers = markerPlaces(bands)
  const surface = innerSurfaceCheck(input, result)

  return (
    <DiagramSurface
      profile={profile}
      maximumPa={pressurePlot?.maximumPa}
      temperatureY={temperatureY}
      overlay={explained && <ResistanceTooltip required={required} x={232} />}
    >
      <MaterialHatchPatterns prefix={hatchPrefix} />
      <Grid id={`${hatchPrefix}-grid`} />
      <AirReadings input={input} />
      <text className={`diagram-resistance is-${gauge.tone}`} x={92} y={38}>
        R₀=<tspan className="diagram-resistance-value">{formatFixed(resistance)}</tspan>
        <tspan dx={4}>м²·К/Вт</tspan>
      </text>
      <ResistanceScale gauge={gauge} required={required} onExplain={setExplained} onOpen={onOpenThermal} />
      <CondensationButton
        verdict={moistureVerdict({ ...input, ...result, hasMoisture: profile.hasMoisture, surface })}
        onOpen={onOpenMoisture}
      />
      <SurfaceReadings result={result} check={surface} temperatureY={temperatureY} />
      {bands.map((band, index) => (
        <SectionLayer
          key={band.layer.id}
          band={band}
          marker={markers[index]!}
          raised={index % 2 === 1}
          hatchPrefix={hatchPrefix}
          onChoose={onChooseLayer}
          onHighlight={onHighlight}
        />
      ))}
      <SectionCurves
        profile={profile}
        plot={pressurePlot}
        result={result}
        bands={bands}
        temperatureY={temperatureY}
      />
      <ThicknessAxis thicknessMm={result.actualThicknessMm} />
    </DiagramSurface>
  )
}

function Grid({ id }: { id: string }) {
  return (
    <>
      <defs>
        <pattern id={id} width={24} height={24} patternUnits="userSpaceOnUse">
          <path className="diagram-grid" d="M24 0H0V24" />
        </pattern>
      </defs>
      <rect width={800} height={342} fill={`url(#${id})`} />
    </>
  )
}

function CondensationButton({ verdict, onOpen }: { verdict: MoistureVerdict; onOpen: () => void }) {
  const { tone, label, detail } = verdict
  return (
    <DrawingButton
      className={`diagram-verdict is-${tone}`}
      transform="translate(446 10)"
      label={`${verdictInWords(verdict)}. Открыть влажностный режим`}
      onActivate={event => {
        event.stopPropagation()
        onOpen()
      }}
    >
      <rect width={250} height={42} rx={4} />
      <text x={125} y={detail ? 17 : 26}>
        {label}
      </text>
      {detail && (
        <text className="diagram-verdict-detail" x={125} y={34}>
          {detail}
        </text>
      )}
    </DrawingButton>
  )
}

function ThicknessAxis({ thicknessMm }: { thicknessMm: number }) {
  return (
    <g className="diagram-axis">
      <path d="M115 323H685M115 317V329M685 317V329" />
      <rect x={350} y={311} width={100} height={23} rx={3} />
      <text x={400} y={328}>
        {formatMillimetres(thicknessMm)}
      </text>
    </g>
  )
}
