import type {
  EnvelopeAnalysis,
  EnvelopeInput,
  EnvelopeWorkerRequest,
  EnvelopeWorkerResponse,
  PressurePlot,
} from '../types.ts'
import { calculateEnvelope } from './calculate-envelope.ts'
import { buildMoistureHistory } from './moisture/moisture-history.ts'
import { buildPressurePlot } from './moisture/pressure-plot.ts'
import { buildSeasonalDetails } from './moisture/seasonal-details.ts'
import { buildEnvelopeProfile } from './profile.ts'

/** Without the plot's y function, which cannot cross to the page in a message. */
function plainPlot({ maximumPa, ticksPa, vaporPoints, saturationPoints }: PressurePlot): PressurePlot {
  return { maximumPa, ticksPa, vaporPoints, saturationPoints }
}

/** Everything the calculator shows of one construction. Throws when the input is no construction at all. */
export function analyseEnvelope(input: EnvelopeInput): EnvelopeAnalysis {
  const result = calculateEnvelope(input)
  const profile = buildEnvelopeProfile(input, result, 100)
  const plot = buildPressurePlot(profile)
  return {
    result,
    profile,
    pressurePlot: plot && plainPlot(plot),
    seasonalDetails: buildSeasonalDetails(input, result),
    moistureHistory: buildMoistureHistory(input, result),
  }
}

/** The calculation worker's one answer to a request. */
export function answerRequest({ id, input }: EnvelopeWorkerRequest): EnvelopeWorkerResponse {
  try {
    return { id, data: analyseEnvelope(input) }
  } catch (failure) {
    const message = failure instanceof Error ? failure.message : ''
    return { id, error: message || 'Не удалось выполнить расчёт.' }
  }
}
