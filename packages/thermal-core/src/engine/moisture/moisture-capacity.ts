/*
 * Works out how much moisture a layer may take up from dry mass and allowable increase. A
 * composite layer is first split into the masses of its materials per square metre, while any
 * other layer is one component with the mass handed in. The component with the smallest allowance
 * supplies the figures, and whatever could not be determined is collected as reasons beside them.
 */
import { isPositiveNumber } from '../../materials/material-properties.ts'
import type { EnvelopeLayer, ThermalMaterial } from '../../types.ts'
import { crossMembersOf, mortarShare } from '../execution/execution-geometry.ts'
import { isCompositeLayer } from '../layers/layer-kinds.ts'

/** How much moisture a layer may take up in a season; the figures are those of its governing component. */
export type MoistureCapacity = {
  /**
   * Missing when no component has both a known mass and a valid limit.
   */
  capacityKgM2?: number
  /** Dry mass. */
  massKgM2?: number
  /** Δw */
  limitPct?: number
  materialName?: string
  /** Every component's capacity is known. */
  complete: boolean
  /** What is missing, as texts for the user. */
  reasons: string[]
}

const CAPACITY_FIELDS = ['id', 'densityKgM3', 'allowableMoistureIncreasePct'] as const

type Component = { material?: ThermalMaterial; massKgM2?: number }

/** Whether two materials hold moisture alike. Retyping another of one's values does not make two of them. */
function sameMaterial(a: ThermalMaterial | undefined, b: ThermalMaterial | undefined): boolean {
  // Object.is treats NaN as equal to itself, so a value missing on both sides matches, whereas one
  // missing on a single side does not.
  return CAPACITY_FIELDS.every(field => Object.is(a?.[field] ?? Number.NaN, b?.[field] ?? Number.NaN))
}

function compositeComponents(layer: EnvelopeLayer): Component[] {
  const { material: fill, secondaryMaterial, execution, thicknessMm } = layer
  const components: Component[] = []
  const add = (material: ThermalMaterial | undefined, thicknessM: number) => {
    // A part without thickness must not become a component: its unknown mass would make the layer
    // incomplete.
    if (thicknessM <= 0) return
    const density = material?.densityKgM3
    const mass = isPositiveNumber(density) ? density * thicknessM : undefined
    // Pieces of one material share their moisture, so their masses are added before the smallest
    // allowance is sought. Separate entries would make that allowance too small.
    const known = components.find(component => sameMaterial(component.material, material))
    if (!known) components.push({ material, massKgM2: mass })
    else
      known.massKgM2 = known.massKgM2 === undefined || mass === undefined ? undefined : known.massKgM2 + mass
  }

  // Geometry from a matching execution replaces the stored fraction; 0.1 applies when neither is
  // present.
  let secondaryShare = layer.secondaryFraction ?? 0.1
  if (execution?.mode === 'frame') secondaryShare = execution.studWidthMm / execution.studStepMm
  if (execution?.mode === 'masonry') secondaryShare = mortarShare(execution)
  const cross = crossMembersOf(layer)
  if (cross) {
    const crossShare = cross.memberWidthMm / cross.memberStepMm
    add(fill, (cross.memberDepthMm / 1000) * (1 - crossShare))
    add(cross.material, (cross.memberDepthMm / 1000) * crossShare)
  }
  // Cross members occupy their own depth: in a 200 mm layer with 50 mm members the studs fill the
  // remaining 150 mm.
  const depth = (thicknessMm - (cross?.memberDepthMm ?? 0)) / 1000
  add(fill, depth * (1 - secondaryShare))
  add(secondaryMaterial, depth * secondaryShare)
  return components
}

/** Allowable seasonal moisture of a layer (SP 50.13330, table 11); the component with the least room governs. */
export function layerMoistureCapacity(
  layer: EnvelopeLayer,
  massPerAreaKgM2: number | undefined,
): MoistureCapacity {
  const components: Component[] = isCompositeLayer(layer)
    ? compositeComponents(layer)
    : [{ material: layer.material, massKgM2: massPerAreaKgM2 }]
  const reasons = new Set<string>()
  let governing:
    | Required<Pick<MoistureCapacity, 'capacityKgM2' | 'massKgM2' | 'limitPct' | 'materialName'>>
    | undefined

  for (const { material, massKgM2 } of components) {
    const materialName = material?.name || layer.name
    const limitPct = material?.allowableMoistureIncreasePct
    const massKnown = isPositiveNumber(massKgM2)
    // Zero is allowed and gives a capacity of zero. NaN fails both comparisons and counts as
    // unknown.
    const limitKnown = limitPct !== undefined && limitPct >= 0 && limitPct <= 100
    if (!massKnown)
      reasons.add(`«${materialName}»: не хватает данных для массы сухого компонента (плотность и геометрия)`)
    if (!limitKnown) reasons.add(`«${materialName}»: не задан корректный допустимый прирост влажности Δw`)
    // The component is left out of the minimum, but its reason stays, so the result can carry
    // figures and still be incomplete.
    if (!massKnown || !limitKnown) continue
    const capacityKgM2 = (massKgM2 * limitPct) / 100
    if (!governing || capacityKgM2 < governing.capacityKgM2)
      governing = { capacityKgM2, massKgM2, limitPct, materialName }
  }
  // Happens when every part of a composite layer has no thickness.
  if (components.length === 0) reasons.add('не задана масса компонентов слоя')
  return { ...governing, complete: reasons.size === 0 && governing !== undefined, reasons: [...reasons] }
}
