import type { EnvelopeResult, LayerResult } from '@marlox/thermal-core'
import { nonNegativeOrNone } from '../non-negative.ts'

interface ConstructionMass {
  /** Whether the mass is that of every layer, of those whose mass is known, or unknown. */
  state: 'complete' | 'partial' | 'unknown'
  massKgM2?: number
  /** The layers without a mass. */
  missing: LayerResult[]
}

const GEOMETRY_FAULTS = new Set(['THICKNESS', 'EXECUTION_GEOMETRY', 'DENSITY_INPUT'])

/** The mass of 1 m², as far as the layers tell it. Other faults of the construction do not matter. */
export function constructionMass({
  layers,
  diagnostics,
  massPerAreaKgM2,
}: Pick<EnvelopeResult, 'layers' | 'diagnostics' | 'massPerAreaKgM2'>): ConstructionMass {
  const missing = layers.filter(layer => layer.massPerAreaKgM2 === undefined)
  const known = layers.flatMap(layer => nonNegativeOrNone(layer.massPerAreaKgM2) ?? [])
  const sound =
    !diagnostics.some(({ level, code }) => level === 'error' && GEOMETRY_FAULTS.has(code)) &&
    layers.every(layer => nonNegativeOrNone(layer.thicknessMm) !== undefined) &&
    known.length + missing.length === layers.length
  if (!sound || known.length === 0) return { state: 'unknown', missing }
  if (missing.length > 0)
    return { state: 'partial', massKgM2: known.reduce((sum, mass) => sum + mass, 0), missing }
  const massKgM2 = nonNegativeOrNone(massPerAreaKgM2)
  return massKgM2 === undefined ? { state: 'unknown', missing } : { state: 'complete', massKgM2, missing }
}
