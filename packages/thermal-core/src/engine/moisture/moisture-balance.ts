/*
 * Judges a year of condensation and drying in a layered section and explains the verdict in
 * diagnostics. Monthly conditions and the capacity of each layer go into the search for condensing
 * planes, and one of these is then chosen to supply the reported amounts. The verdicts themselves
 * look at all condensing planes, so a risk anywhere counts even where another plane governs.
 * Without usable monthly data both verdicts are insufficient-data and no amounts are given.
 */
import type { EnvelopeDiagnostic, EnvelopeInput, MoistureResult } from '../../types.ts'
import { layerMoistureCapacity } from './moisture-capacity.ts'
import {
  condensingPlanes,
  type JudgedPlane,
  type MoisturePlane,
  TOLERANCE_KG_M2,
  TRACE_KG_M2,
} from './moisture-planes.ts'
import { type CalculatedLayer, monthlyConditions } from './monthly-conditions.ts'

const MISSING_DATA: EnvelopeDiagnostic = {
  code: 'ANNUAL_MOISTURE_DATA',
  level: 'info',
  message:
    'Для помесячной оценки влаги нужны паровые сопротивления всех слоёв и 12 месяцев климата в диапазоне расчёта давления насыщенного пара (−65…+45 °C).',
}

/** Planes compare by rank first, then by severity; of equals the first one governs. */
function weight({ plane, condensation, drying }: JudgedPlane): { rank: number; severity: number } {
  // Severity has a different meaning in each rank: net yearly surplus, ratio of storage to
  // capacity, or plain storage. It may be compared only between planes of equal rank.
  const net = condensation - drying
  if (net > TOLERANCE_KG_M2) return { rank: 3, severity: net }
  // A ratio lets a small overfilled capacity outweigh a larger amount: 0.3 kg against 0.18 gives
  // 1.67, 0.5 against 0.49 only 1.02. A capacity of zero is possible when Δw is 0, hence the lower
  // bound on the divisor.
  if (plane.assessment === 'risk')
    return { rank: 2, severity: plane.storage / Math.max(plane.capacity!, 1e-12) }
  // A plane that cannot be judged comes before one that passes, so the missing data shows in the
  // reported figures.
  return { rank: plane.assessment === 'insufficient-data' ? 1 : 0, severity: plane.storage }
}

function governingPlane(planes: readonly JudgedPlane[]): JudgedPlane | undefined {
  let governing: JudgedPlane | undefined
  // Rank −1 lies below every rank weight can return, so the first plane is accepted even with a
  // severity of zero.
  let highest = { rank: -1, severity: 0 }
  for (const plane of planes) {
    const own = weight(plane)
    if (own.rank < highest.rank || (own.rank === highest.rank && own.severity <= highest.severity)) continue
    governing = plane
    highest = own
  }
  return governing
}

function capacityDiagnostic({ layer }: CalculatedLayer, reasons: string[]): EnvelopeDiagnostic {
  const material = layer.material?.name
  const label = material && material !== layer.name ? `${layer.name} — ${material}` : layer.name
  return {
    code: 'MOISTURE_CAPACITY_DATA',
    level: 'info',
    message: `Слой «${label}»: ${reasons.join('; ')}. Он участвует в проверке увлажняемого сечения.`,
    layerId: layer.id,
  }
}

/**
 * The yearly moisture check, month by month, on planes laid through the section. Each plane is judged alone; the
 * reported figures are those of the one that governs. `onPlane` receives every plane that condenses.
 */
export function monthlyMoistureBalance(
  input: EnvelopeInput,
  layers: readonly CalculatedLayer[],
  total: number | undefined,
  insideR: number,
  subdivisions = 64,
  onPlane?: (plane: MoisturePlane) => void,
): MoistureResult & { diagnostics: EnvelopeDiagnostic[] } {
  const year = monthlyConditions(input, layers, total, insideR)
  if (!year)
    return {
      annualMoistureAssessment: 'insufficient-data',
      moistureCapacityAssessment: 'insufficient-data',
      diagnostics: [MISSING_DATA],
    }
  // Stays parallel to layers: the owners of a plane are indices into both arrays.
  const capacities = layers.map(({ layer, mass }) => layerMoistureCapacity(layer, mass))
  const planes = condensingPlanes(layers, capacities, year, subdivisions)
  for (const { plane } of planes) onPlane?.(plane)

  // The same threshold as for rank 3 in weight. If they differed, the warning could appear while a
  // plane without a surplus governs.
  const accumulates = planes.some(({ condensation, drying }) => condensation - drying > TOLERANCE_KG_M2)
  const overfills = planes.some(({ plane }) => plane.assessment === 'risk')
  // A plane can have a verdict and still be incomplete, so both are checked.
  const unknown = planes.some(({ plane, complete }) => !complete || plane.assessment === 'insufficient-data')
  const governing = governingPlane(planes)
  // The union over all planes: a month in which several planes gain moisture counts once, and
  // gains up to the trace threshold do not count.
  const months = new Set(
    planes.flatMap(({ plane }) =>
      plane.monthlyBalancesKgM2.flatMap((balance, month) => (balance > TRACE_KG_M2 ? [month] : [])),
    ),
  )

  const diagnostics: EnvelopeDiagnostic[] = []
  if (year.saturatedMonths.length > 0)
    diagnostics.push({
      code: 'MONTHLY_AIR_SATURATION_LIMIT',
      level: 'info',
      message: `В помесячной модели давление пара наружного воздуха ограничено насыщением при температуре месяца (месяцы: ${year.saturatedMonths.join(', ')}). Это расчётное условие влажности не выше 100%; исходные средние значения климатического справочника сохранены.`,
    })
  if (accumulates)
    diagnostics.push({
      code: 'ANNUAL_MOISTURE',
      level: 'warning',
      message:
        'Помесячная оценка показывает положительный баланс влаги за год: потенциала высыхания недостаточно.',
    })
  if (overfills)
    diagnostics.push({
      code: 'MOISTURE_CAPACITY',
      level: 'warning',
      message:
        'В одном или нескольких проверенных сечениях сезонное увлажнение превышает допустимый прирост влажности.',
    })
  if (unknown) {
    // A layer next to several wet planes is named once. Layers that own no condensing plane are
    // not named, even if their data is missing.
    const unknownLayers = [...new Set(planes.flatMap(({ owners }) => owners))].filter(
      owner => capacities[owner]!.reasons.length > 0,
    )
    diagnostics.push(
      ...unknownLayers.map(owner => capacityDiagnostic(layers[owner]!, capacities[owner]!.reasons)),
    )
    // The uncertainty has no layer to attach to, for instance between films without a material, so
    // a general message takes its place.
    if (unknownLayers.length === 0)
      diagnostics.push({
        code: 'MOISTURE_CAPACITY_DATA',
        level: 'info',
        message:
          'Для увлажняемого сечения не определён материал, по которому можно проверить допустимый прирост влажности.',
      })
    if (planes.some(({ plane }) => plane.capacity !== undefined))
      diagnostics.push({
        code: 'MOISTURE_CAPACITY_PARTIAL',
        level: 'info',
        message:
          'Предел Δw проверен частично: результаты сечений с известными данными сохранены. Непроверенные слои и стыки не считаются допустимыми.',
      })
  }
  if (governing) {
    const { layer } = layers[governing.plane.layerIndex]!
    // The fraction runs from the inner face of the layer: 0.7045 of 400 mm is 281.8 mm.
    const distanceMm = governing.plane.fraction * layer.thicknessMm
    diagnostics.push({
      code: 'MOISTURE_PLANE',
      level: 'info',
      message: `Контрольное сечение помесячной оценки: «${layer.name}», ${distanceMm.toFixed(1).replace('.', ',')} мм от внутренней грани слоя. Потоки разных сечений не суммируются.`,
      layerId: layer.id,
    })
  }

  // A proven risk outweighs unknown data elsewhere, and unknown data outweighs a pass. With no
  // condensing plane the amounts are zero, while drying potential and allowance stay undefined.
  return {
    annualMoistureAssessment: accumulates ? 'risk' : 'passes',
    annualCondensationKgM2: governing?.condensation ?? 0,
    annualDryingPotentialKgM2: governing?.drying,
    maxAccumulatedMoistureKgM2: governing?.plane.storage ?? 0,
    annualCondensationMonths: months.size,
    allowableAccumulatedMoistureKgM2: governing?.plane.capacity,
    moistureCapacityAssessment: overfills ? 'risk' : unknown ? 'insufficient-data' : 'passes',
    diagnostics,
  }
}
