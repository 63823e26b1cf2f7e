/*
 * Works out thermal resistance, vapour resistance and mass per square metre for a layer whose
 * make-up is given by geometry. The entry point refuses a make-up that does not validate, then
 * picks the formula by kind: masonry is one mixed zone, a frame is a stud zone with an optional
 * cross-member zone in series, and a log has formulas of its own. Inside a zone two materials are
 * mixed by their share of the area. A property without data stays undefined and does not spoil the
 * others.
 */
import { conductivityFor, isPositiveNumber, materialProperty } from '../../materials/material-properties.ts'
import type {
  EnvelopeLayer,
  FrameExecution,
  LogExecution,
  OperationCondition,
  ThermalMaterial,
} from '../../types.ts'
import { validateExecution } from './execution-check.ts'
import { crossMembersOf, mortarShare, profileFlangeWidth, studZoneDepth } from './execution-geometry.ts'

/** What one zone of a layer adds to the section; a property is absent when it is not known. */
type ZoneProperties = {
  thermalResistance?: number
  vaporResistance?: number
  massPerAreaKgM2?: number
}

/** The sum of two zones in series; what one of them lacks, the sum lacks. */
export function addZoneProperties(first: ZoneProperties, second?: ZoneProperties): ZoneProperties {
  const sum: ZoneProperties = {}
  for (const key of ['thermalResistance', 'vaporResistance', 'massPerAreaKgM2'] as const) {
    // Without a second zone each known property of the first is kept, since 0 is added. A second
    // zone that is present but lacks a property removes that property from the sum.
    const a = first[key]
    const b = second ? second[key] : 0
    if (a !== undefined && b !== undefined) sum[key] = a + b
  }
  return sum
}

/** Two materials side by side, each property mixed by area. */
function mixZone(
  thicknessMm: number,
  primary: ThermalMaterial | undefined,
  secondary: ThermalMaterial | undefined,
  secondaryShare: number,
  condition: OperationCondition,
): ZoneProperties {
  const share = Math.min(1, Math.max(0, secondaryShare))
  const depth = thicknessMm / 1000
  const mixed = (kind: 'conductivity' | 'vapor' | 'density') => {
    const first = materialProperty(primary, condition, kind)
    const second = materialProperty(secondary, condition, kind)
    // Both materials must be known even when the share is 0 or 1, so an unknown stud never passes
    // for plain fill.
    if (!isPositiveNumber(first) || !isPositiveNumber(second)) return undefined
    // With conductivities 0.04 and 0.18 and a share of 0.1 the mixture has 0.054, so 150 mm of it
    // resists 0.15 / 0.054 = 2.78.
    const value = first * (1 - share) + second * share
    return isPositiveNumber(value) ? value : undefined
  }
  const conductivity = mixed('conductivity')
  const permeability = mixed('vapor')
  const density = mixed('density')
  return {
    thermalResistance: conductivity && depth / conductivity,
    vaporResistance: permeability && depth / permeability,
    massPerAreaKgM2: density && depth * density,
  }
}

/** Mass of a framed zone with steel profiles, whose metal is two flanges and a web. */
function profiledMass(layer: EnvelopeLayer, frame: FrameExecution, flange: number): number | undefined {
  const fill = layer.material?.densityKgM3
  const stud = layer.secondaryMaterial?.densityKgM3
  if (!isPositiveNumber(fill) || !isPositiveNumber(stud)) return undefined
  const depth = studZoneDepth(layer)
  const metal = frame.studWidthMm
  // Metal area of one profile over the area of one step. Flanges of 50 mm, metal of 1 mm, a depth
  // of 150 mm and a step of 600 mm give (100 + 148) / 90000 = 0.0028.
  const steelShare = (2 * flange * metal + (depth - 2 * metal) * metal) / (depth * frame.studStepMm)
  return (depth / 1000) * (fill * (1 - steelShare) + stud * steelShare)
}

function frameProperties(
  layer: EnvelopeLayer,
  frame: FrameExecution,
  condition: OperationCondition,
): ZoneProperties {
  const { material, secondaryMaterial } = layer
  const studShare = frame.studWidthMm / frame.studStepMm
  const studs = mixZone(studZoneDepth(layer), material, secondaryMaterial, studShare, condition)
  const flange = profileFlangeWidth(layer)
  // The mixed mass counts only a web as wide as the metal is thick, so for profiles it is replaced
  // by one that includes the flanges.
  if (flange !== undefined) studs.massPerAreaKgM2 = profiledMass(layer, frame, flange)
  const cross = crossMembersOf(layer)
  if (!cross) return studs
  const crossShare = cross.memberWidthMm / cross.memberStepMm
  return addZoneProperties(
    studs,
    mixZone(cross.memberDepthMm, material, cross.material, crossShare, condition),
  )
}

/**
 * Heat and vapour are taken through the groove width, but mass through the whole round log: a
 * circle of area π·d²/4 spread over a height d leaves π·d/4. At 500 kg/m³ and 240 mm that is about
 * 94 kg/m².
 */
function logProperties(
  material: ThermalMaterial | undefined,
  log: LogExecution,
  condition: OperationCondition,
): ZoneProperties {
  const groove = log.grooveWidthMm / 1000
  const conductivity = conductivityFor(material, condition)
  const permeability = material?.vaporPermeability
  const density = material?.densityKgM3
  return {
    thermalResistance: isPositiveNumber(conductivity) ? groove / conductivity : undefined,
    vaporResistance: isPositiveNumber(permeability) ? groove / permeability : undefined,
    massPerAreaKgM2: isPositiveNumber(density) ? (density * Math.PI * log.diameterMm) / 4000 : undefined,
  }
}

/** The layer's own properties with its materials mixed by area; nothing while its make-up is incomplete. */
export function executionProperties(
  layer: EnvelopeLayer,
  condition: OperationCondition,
): ZoneProperties | undefined {
  const { kind, execution, thicknessMm, material, secondaryMaterial } = layer
  if (!execution || validateExecution(layer).length > 0) return undefined
  // Kind and mode must agree; a record left in another mode falls through to undefined.
  if ((kind === 'frame' || kind === 'cross-frame') && execution.mode === 'frame')
    return frameProperties(layer, execution, condition)
  if (kind === 'masonry' && execution.mode === 'masonry')
    return mixZone(thicknessMm, material, secondaryMaterial, mortarShare(execution), condition)
  if (kind === 'log' && execution.mode === 'log') return logProperties(material, execution, condition)
  return undefined
}
