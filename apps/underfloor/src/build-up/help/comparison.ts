/*
 * Works out the table of alternatives for one layer of the floor. `buildUpComparison` picks the
 * way by layer: coverings at the thicknesses on offer, screeds and insulations as plain uniform
 * layers, slabs by their equivalent properties. The row of the current choice is marked, and no
 * row is marked when the layer is absent.
 */
import {
  COVERING_OPTIONS,
  COVERINGS,
  type FloorCovering,
  type FloorSection,
  INSULATIONS,
  insulationUnderSlab,
  isFloorSlab,
  kindsOf,
  layerResistance,
  SCREEDS,
  SLABS,
  slabLayer,
  slabResistance,
} from '@marlox/underfloor-core'
import { type BuildUpLayer, FIRST_UNDER_SLAB_MM } from '../build-up-layer.ts'
import { coveringLabel, coveringValue } from '../layer-options.ts'

/**
 * A row has either its values or an `issue`. `support` and `totalResistance` are filled for
 * coverings alone.
 */
interface ComparisonRow {
  label: string
  /** The glue or underlay of a covering. */
  support?: string
  conductivity?: number
  resistance?: number
  totalResistance?: number
  selected: boolean
  /** Why the row has no values. */
  issue?: string
}

/** The alternatives for a layer. Coverings have thicknesses of their own; all others are compared at one. */
export interface Comparison {
  thicknessMm?: number
  rows: ComparisonRow[]
  note?: string
}

export const TIMBER_TOO_THIN = 'Для этой модели нужна толщина больше 40 мм'

/** With its glue or underlay, m²·K/W. */
export function coveringResistance({ kind, thicknessMm }: FloorCovering): number {
  const { conductivity, supportMm, supportConductivity } = COVERINGS[kind]
  // The layers lie in series, so their resistances add up; laminate of 9 mm comes to about 0.1174
  // with its underlay.
  return layerResistance(thicknessMm, conductivity) + layerResistance(supportMm, supportConductivity)
}

export function buildUpComparison(kind: BuildUpLayer, section: FloorSection): Comparison | undefined {
  switch (kind) {
    case 'covering':
      return compareCoverings(section.covering)
    case 'screed':
      return {
        ...compareUniform(SCREEDS, section.screedMm, section.screedKind ?? 'cement'),
        note: 'Сравнивается сопротивление однородного слоя без труб. В расчёте разреза трубы учитываются отдельно.',
      }
    case 'insulation': {
      // Switched-off insulation marks no row, but its stored thickness is still the one compared:
      // 50 mm gives 1.4706, 1.087 and 1.3889.
      const inUse = section.insulationDisabled ? undefined : (section.insulationKind ?? 'xps')
      return compareUniform(INSULATIONS, section.insulationMm, inUse)
    }
    case 'slab':
      return compareSlabs(section.slab)
    case 'bottomInsulation': {
      // The fallback gives the table figures before any insulation is chosen. Without a slab the
      // stored thickness is still compared, but nothing is marked as in use.
      const thicknessMm = section.insulationBelowSlab?.thicknessMm ?? FIRST_UNDER_SLAB_MM
      return compareUniform(INSULATIONS, thicknessMm, insulationUnderSlab(section)?.kind)
    }
    default:
      return undefined
  }
}

function compareCoverings(current?: FloorCovering): Comparison {
  // A missing covering has the value '', which equals no `kind:thickness` pair, so no row is
  // marked. The same happens to a stored covering that is not on offer.
  const rows = COVERING_OPTIONS.map(covering => {
    const { support, conductivity } = COVERINGS[covering.kind]
    return {
      label: coveringLabel(covering),
      support,
      conductivity,
      resistance: layerResistance(covering.thicknessMm, conductivity),
      totalResistance: coveringResistance(covering),
      selected: coveringValue(covering) === coveringValue(current),
    }
  })
  return {
    rows,
    note: 'Доступные покрытия показаны при своих реальных толщинах. Суммарное сопротивление включает клей или подложку, принятые в модели каждого покрытия. Свойства конкретного изделия берите из его паспорта.',
  }
}

function compareUniform(
  materials: Record<string, { shortLabel: string; conductivity: number }>,
  thicknessMm: number,
  kindInUse: string | undefined,
): Comparison {
  // For instance, 70 mm of cement screed with λ = 1.2 gives 0.07 / 1.2 ≈ 0.0583.
  const rows = Object.entries(materials).map(([kind, { shortLabel, conductivity }]) => ({
    label: shortLabel,
    conductivity,
    resistance: layerResistance(thicknessMm, conductivity),
    selected: kind === kindInUse,
  }))
  return { thicknessMm, rows }
}

function compareSlabs(current: FloorSection['slab']): Comparison {
  const thicknessMm = current?.thicknessMm ?? SLABS.monolithic.thicknessMm
  const rows = kindsOf(SLABS).map(kind => {
    // Each kind is tried at the current thickness, not at its own usual one. At 30 mm the
    // monolithic slab gets 0.0147, while timber fails the check and gets a reason.
    const slab = { kind, thicknessMm }
    const values = isFloorSlab(slab)
      ? { conductivity: slabLayer(slab).conductivity, resistance: slabResistance(slab) }
      : { issue: TIMBER_TOO_THIN }
    return { label: SLABS[kind].label, selected: kind === current?.kind, ...values }
  })
  return {
    thicknessMm,
    rows,
    note: 'Для пустотной плиты и деревянного перекрытия показаны эквивалентные свойства модели, принятой в расчёте.',
  }
}
