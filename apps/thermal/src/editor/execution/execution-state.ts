import {
  type CrossMembers,
  cloneMaterial,
  DEFAULT_FLANGE_WIDTH_MM,
  DEFAULT_STEEL_STUD,
  defaultCrossMembers,
  defaultFrameExecution,
  defaultLogExecution,
  defaultMasonryGeometry,
  defaultMortarMaterial,
  defaultStudMaterial,
  type EnvelopeLayer,
  type FrameExecution,
  isMetalMaterial,
  type LogExecution,
  layerDisplayName,
  type MasonryExecution,
  mortarShare,
  profileFlangeWidth,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { entryForLayer } from '../../library/entry-for-layer.ts'
import type { ExecutionMode } from '../../texts/layer-kinds.ts'

const TIMBER_STUD = { studWidthMm: defaultFrameExecution().studWidthMm } as const

export type MaterialSlot = 'fill' | 'stud' | 'cross' | 'unit' | 'mortar' | 'log'

/** Everything that the wizard edits. The values of all modes live side by side, so none is lost by a look at another. */
export interface ExecutionWizardState {
  mode: ExecutionMode
  /** The frame has a second layer of members across its studs. */
  cross: boolean
  fill?: ThermalMaterial
  stud: ThermalMaterial
  frame: FrameExecution
  /** The sizes of timber studs while steel profiles are chosen, and the other way round. */
  otherStudSizes?: Pick<FrameExecution, 'studWidthMm' | 'profileFlangeWidthMm'>
  unit?: ThermalMaterial
  mortar: ThermalMaterial
  masonry: MasonryExecution
  logMaterial: ThermalMaterial
  log: LogExecution
}

function copy(material: ThermalMaterial | undefined): ThermalMaterial | undefined {
  return material && cloneMaterial(material)
}

function modeOf({ kind }: EnvelopeLayer): ExecutionMode {
  if (kind === 'masonry' || kind === 'log') return kind
  return kind === 'frame' || kind === 'cross-frame' ? 'frame' : 'solid'
}

export function executionStateFromLayer(layer: EnvelopeLayer): ExecutionWizardState {
  const { kind, material, secondaryMaterial, execution } = layer
  const mode = modeOf(layer)
  const flange = profileFlangeWidth(layer)
  const isWood = kind === 'log' || entryForLayer(layer)?.group === 'Древесина'
  return {
    mode,
    cross: kind === 'cross-frame',
    fill: copy(material),
    stud: (mode === 'frame' && copy(secondaryMaterial)) || defaultStudMaterial(),
    frame: {
      ...(execution?.mode === 'frame'
        ? structuredClone(execution)
        : defaultFrameExecution(kind === 'cross-frame')),
      ...(flange !== undefined && { profileFlangeWidthMm: flange }),
    },
    unit: copy(material),
    mortar: (mode === 'masonry' && copy(secondaryMaterial)) || defaultMortarMaterial(),
    masonry: execution?.mode === 'masonry' ? { ...execution } : defaultMasonryGeometry(material),
    logMaterial: (isWood && copy(material)) || defaultStudMaterial(),
    log: execution?.mode === 'log' ? { ...execution } : defaultLogExecution(layer.thicknessMm),
  }
}

/** The layer as it will be once the state is applied. */
export function applyExecutionState(layer: EnvelopeLayer, state: ExecutionWizardState): EnvelopeLayer {
  const { id, name, thicknessMm, enabled } = layer
  const built: EnvelopeLayer = { id, name, thicknessMm, enabled, ...partsOf(state) }
  // A name of the layer's own stays as long as what it is made of.
  const builtName = layerDisplayName(built)
  return builtName === layerDisplayName(layer) ? built : { ...built, name: builtName }
}

function partsOf(state: ExecutionWizardState): Partial<EnvelopeLayer> & Pick<EnvelopeLayer, 'kind'> {
  if (state.mode === 'solid') {
    const material = copy(state.fill)
    return { kind: 'solid', ...(material && { material }) }
  }
  if (state.mode === 'log') {
    return {
      kind: 'log',
      thicknessMm: state.log.diameterMm,
      material: copy(state.logMaterial),
      execution: { ...state.log },
    }
  }
  if (state.mode === 'masonry') {
    const unit = copy(state.unit)
    return {
      kind: 'masonry',
      ...(unit && { material: unit }),
      secondaryMaterial: copy(state.mortar),
      secondaryFraction: mortarShare(state.masonry),
      execution: { ...state.masonry },
    }
  }
  const fill = copy(state.fill)
  return {
    kind: state.cross ? 'cross-frame' : 'frame',
    ...(fill && { material: fill }),
    secondaryMaterial: copy(state.stud),
    secondaryFraction: state.frame.studWidthMm / state.frame.studStepMm,
    execution: frameExecution(state),
  }
}

function frameExecution({ frame, stud, cross }: ExecutionWizardState): FrameExecution {
  return {
    mode: 'frame',
    studWidthMm: frame.studWidthMm,
    studStepMm: frame.studStepMm,
    ...(isMetalMaterial(stud) && {
      profileFlangeWidthMm: frame.profileFlangeWidthMm ?? DEFAULT_FLANGE_WIDTH_MM,
    }),
    ...(cross && { cross: crossMembers(frame.cross) }),
  }
}

function crossMembers(members: CrossMembers | undefined, material = members?.material): CrossMembers {
  return { ...defaultCrossMembers(), ...members, material: copy(material) ?? defaultStudMaterial() }
}

export function setCross(state: ExecutionWizardState, cross: boolean): ExecutionWizardState {
  const frame = cross && !state.frame.cross ? { ...state.frame, cross: crossMembers(undefined) } : state.frame
  return { ...state, cross, frame }
}

/** The material in a slot of the state. */
export function slotMaterial(state: ExecutionWizardState, slot: MaterialSlot): ThermalMaterial | undefined {
  if (slot === 'cross') return state.frame.cross?.material
  return slot === 'log' ? state.logMaterial : state[slot]
}

/** Puts a changed or another material into a slot. */
export function withSlotMaterial(
  state: ExecutionWizardState,
  slot: MaterialSlot,
  material: ThermalMaterial,
): ExecutionWizardState {
  const own = cloneMaterial(material)
  if (slot === 'log') return { ...state, logMaterial: own }
  if (slot === 'cross')
    return { ...state, frame: { ...state.frame, cross: crossMembers(state.frame.cross, own) } }
  if (slot === 'stud' && isMetalMaterial(own) !== isMetalMaterial(state.stud)) {
    // The width of a steel profile is that of its sheet: neither kind of stud can keep the other's.
    const { studWidthMm, profileFlangeWidthMm } = state.frame
    const begun = isMetalMaterial(own) ? DEFAULT_STEEL_STUD : TIMBER_STUD
    return {
      ...state,
      stud: own,
      frame: { ...state.frame, ...(state.otherStudSizes ?? begun) },
      otherStudSizes: { studWidthMm, profileFlangeWidthMm },
    }
  }
  return { ...state, [slot]: own }
}

/**
 * Takes a material that was picked from the catalogue. A unit brings the sizes and joints of its masonry, unless that
 * of the last one is laid alike.
 */
export function withPickedMaterial(
  state: ExecutionWizardState,
  slot: MaterialSlot,
  material: ThermalMaterial,
): ExecutionWizardState {
  const next = withSlotMaterial(state, slot, material)
  const masonry = defaultMasonryGeometry(material)
  const laidAlike = JSON.stringify(masonry) === JSON.stringify(defaultMasonryGeometry(state.unit))
  return slot === 'unit' && !laidAlike ? { ...next, masonry } : next
}
