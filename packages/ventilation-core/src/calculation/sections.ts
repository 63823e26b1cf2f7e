import type { DuctSection } from '../document/duct-section.ts'
import type { CalculationScenario, DuctSegment } from '../document/types.ts'
import { roundTo } from '../numbers.ts'

const standardRoundDiametersMm: readonly number[] = [
  100, 125, 160, 200, 250, 315, 355, 400, 450, 500, 560, 630, 710, 800, 900, 1000, 1120, 1250,
]
const standardRectSidesMm: readonly number[] = [100, 150, 200, 250, 300, 400, 500, 600, 700, 800, 1000, 1200]

const MISSING_SIZE_MM = 100
const SMALLEST_SIZE_MM = 80
const SMALLEST_VELOCITY_MS = 0.5
/** Only the profile that saves material may size for more. */
const QUIET_VELOCITY_MS = 5

interface SectionChoice {
  section: DuctSection
  reason: string
}

export function formatSectionLabel({
  shape,
  diameterMm = 0,
  widthMm = 0,
  heightMm = 0,
}: DuctSection): string {
  return shape === 'round' ? `Ø${Math.round(diameterMm)}` : `${Math.round(widthMm)}×${Math.round(heightMm)}`
}

/** Width and height; both are the diameter of a round section. */
export function sectionSizeMm(section: DuctSection): [widthMm: number, heightMm: number] {
  const { diameterMm = MISSING_SIZE_MM, widthMm = MISSING_SIZE_MM, heightMm = MISSING_SIZE_MM } = section
  return section.shape === 'round' ? [diameterMm, diameterMm] : [widthMm, heightMm]
}

export function sectionAreaM2(section: DuctSection): number {
  const [widthMm, heightMm] = sectionSizeMm(section)
  return ((section.shape === 'round' ? Math.PI / 4 : 1) * widthMm * heightMm) / 1e6
}

export function hydraulicDiameterM(section: DuctSection): number {
  const [widthMm, heightMm] = sectionSizeMm(section)
  const widthM = widthMm / 1000
  const heightM = heightMm / 1000
  return section.shape === 'round' ? widthM : (2 * widthM * heightM) / Math.max(widthM + heightM, 1e-9)
}

function requiredDiameterMm(flowM3s: number, velocityMs: number): number {
  return flowM3s <= 0 ? 100 : Math.sqrt((4 * flowM3s) / (Math.PI * velocityMs)) * 1000
}

/** Rounded, or a flow that is a sum (0.1 + 0.2) would miss by a hair the section that carries it exactly. */
function requiredAreaMm2(flowM3s: number, velocityMs: number): number {
  return roundTo((flowM3s / velocityMs) * 1e6, 3)
}

/** The user chooses the shape, the sizing only its dimensions. */
export function selectSection(
  flowM3s: number,
  segment: DuctSegment,
  scenario: CalculationScenario,
): SectionChoice {
  if (segment.sizeMode === 'fixed' || scenario.mode === 'verification') {
    return { section: segment.section, reason: 'Фиксировано пользователем' }
  }
  const limitMs =
    scenario.profile === 'material'
      ? scenario.maxVelocityMs
      : Math.min(scenario.maxVelocityMs, QUIET_VELOCITY_MS)
  const velocityMs = Math.max(limitMs, SMALLEST_VELOCITY_MS)
  return segment.section.shape === 'round'
    ? roundSection(Math.max(SMALLEST_SIZE_MM, requiredDiameterMm(flowM3s, velocityMs)), scenario)
    : rectangularSection(requiredAreaMm2(flowM3s, velocityMs), scenario)
}

function roundSection(requiredMm: number, { sectionMode }: CalculationScenario): SectionChoice {
  const round = (diameterMm: number): DuctSection => ({ shape: 'round', diameterMm })
  if (sectionMode === 'continuous')
    return { section: round(Math.ceil(requiredMm)), reason: 'Ограничение скорости' }
  const standardMm = standardRoundDiametersMm.find(diameterMm => diameterMm >= requiredMm)
  return standardMm
    ? { section: round(standardMm), reason: 'Ограничение скорости + стандартный ряд' }
    : { section: round(standardRoundDiametersMm.at(-1)!), reason: 'Предельный габарит каталога' }
}

function rectangularSection(
  areaMm2: number,
  { sectionMode, maxAspectRatio }: CalculationScenario,
): SectionChoice {
  const rectangle = (widthMm: number, heightMm = widthMm): DuctSection => ({
    shape: 'rectangular',
    widthMm,
    heightMm,
  })
  if (sectionMode === 'continuous') {
    const sideMm = Math.max(SMALLEST_SIZE_MM, Math.ceil(Math.sqrt(areaMm2)))
    return { section: rectangle(sideMm), reason: 'Ограничение скорости' }
  }
  const reason = 'Скорость, отношение сторон и стандартный ряд'
  for (const widthMm of standardRectSidesMm) {
    for (const heightMm of standardRectSidesMm) {
      if (Math.max(widthMm, heightMm) / Math.min(widthMm, heightMm) > maxAspectRatio) continue
      if (widthMm * heightMm >= areaMm2) return { section: rectangle(widthMm, heightMm), reason }
    }
  }
  return { section: rectangle(standardRectSidesMm.at(-1)!), reason }
}
