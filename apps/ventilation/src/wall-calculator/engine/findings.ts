/*
 * Turns the calculated figures of a construction into the diagnostics shown with them. A table
 * pairs each diagnostic with a test of the figures, and one function walks the table and keeps the
 * entries whose test holds. The tests don't depend on one another, so one construction may get
 * several findings, or none.
 */
import type { EnvelopeDiagnostic, EnvelopeResult } from '@marlox/thermal-core'

export type Figures = Omit<EnvelopeResult, 'valid' | 'diagnostics'>

/**
 * The order here is the order of the output. Two entries share a code, so a code alone does not
 * tell which of them was found.
 */
const FINDINGS: readonly (EnvelopeDiagnostic & {
  holds: (figures: Figures, surfaceIsWet: boolean) => boolean
})[] = [
  {
    code: 'CONDENSATION',
    level: 'warning',
    message: 'Внутренняя поверхность холоднее точки росы воздуха в помещении: на ней образуется конденсат.',
    // Passed in apart from the figures because a layer's own risk is judged at its outer face,
    // which leaves out the surface towards the room.
    holds: (_, surfaceIsWet) => surfaceIsWet,
  },
  {
    code: 'CONDENSATION',
    level: 'warning',
    message:
      'При заданных температурах парциальное давление превышает давление насыщения внутри конструкции.',
    holds: ({ layers }) => layers.some(layer => layer.condensationRisk),
  },
  {
    code: 'R_BELOW_REQUIRED',
    level: 'warning',
    message: 'Сопротивление конструкции ниже базового нормативного значения.',
    // An unknown resistance raises nothing here. The comparison is strict: 3.1 against a base of
    // 3.1 is no finding, 3.09 is.
    holds: ({ thermalResistance, requiredResistance }) =>
      thermalResistance !== undefined && thermalResistance < requiredResistance.base,
  },
  {
    code: 'MOISTURE_CAPACITY',
    level: 'warning',
    message:
      'Максимальное увлажнение превышает допустимое приращение влажности материалов у расчётной границы.',
    holds: figures => figures.moistureCapacityAssessment === 'risk',
  },
  {
    code: 'MOISTURE_CAPACITY_DATA',
    level: 'info',
    message:
      'Проверку допустимого прироста влажности нельзя выполнить: для материала у расчётной границы не задан предел Δw.',
    // Quiet while the annual check itself lacks data: the last entry reports that, and the user
    // would otherwise get two notes.
    holds: figures =>
      figures.moistureCapacityAssessment === 'insufficient-data' &&
      figures.annualMoistureAssessment !== 'insufficient-data',
  },
  {
    code: 'ANNUAL_MOISTURE',
    level: 'warning',
    message: 'Помесячный баланс показывает остаточное влагонакопление после годового цикла.',
    // The year also fails where it dries out, but the materials can't take up so much on the way.
    holds: ({ annualCondensationKgM2 = 0, annualDryingPotentialKgM2 = 0, ...figures }) =>
      figures.annualMoistureAssessment === 'risk' && annualCondensationKgM2 > annualDryingPotentialKgM2,
  },
  {
    code: 'ANNUAL_MOISTURE_DATA',
    level: 'info',
    message:
      'Годовую проверку влаги нельзя выполнить без границы между слоями, их паропроницаемости, 12 среднемесячных температур и значений парциального давления.',
    holds: figures => figures.annualMoistureAssessment === 'insufficient-data',
  },
]

/** What the calculated figures say against the construction. */
export function findings(figures: Figures, surfaceIsWet: boolean): EnvelopeDiagnostic[] {
  // Taking `holds` out of the rest keeps the function out of the returned diagnostics; an empty
  // array adds nothing to the flattened list.
  return FINDINGS.flatMap(({ holds, ...diagnostic }) => (holds(figures, surfaceIsWet) ? diagnostic : []))
}
