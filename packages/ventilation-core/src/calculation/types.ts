import type { DuctSection } from '../document/duct-section.ts'
import type { Point3 } from '../point.ts'

export interface CalculationResult {
  createdAt: string
  scenarioId: string
  /** False when any diagnostic is an error. */
  converged: boolean
  iterations: number
  totalFlowM3s: number
  requiredPressurePa: number
  /** One for each duct, in the order of the project. */
  segmentResults: SegmentResult[]
  fanResults: FanResult[]
  bom: BomItem[]
  diagnostics: NetworkDiagnostic[]
  assumptions: string[]
}

export interface SegmentResult {
  segmentId: string
  flowM3s: number
  velocityMs: number
  /** Friction, the duct's own ζ, its inline components and a diffuser at its end. */
  pressureLossPa: number
  frictionPaM: number
  selectedSection: DuctSection
  limitingConstraint: string
}

export type NetworkDiagnosticCode =
  | 'NO_SOURCE'
  | 'EXTRA_SOURCE'
  | 'DISCONNECTED'
  | 'LOOP_SOLVER'
  | 'NO_FLOW'
  | 'MIXED_TERMINALS'
  | 'FOLDED_DUCT'
  | 'FIXED_VELOCITY'
  | 'VELOCITY_LIMIT'
  | 'FRICTION'
  | 'TERMINAL_MULTIPLE_CONNECTION'
  | 'DIFFUSER_K_NEGATIVE'
  | 'DIFFUSER_K_MISSING'
  | 'NO_FAN_SLOT'
  | 'FAN_RANGE'
  | 'DEMO_CATALOG'
  | 'VELOCITY_NOTICE'

export interface NetworkDiagnostic {
  level: 'error' | 'warning' | 'info'
  code: NetworkDiagnosticCode
  message: string
  /** The node or duct to show; absent when the whole project is meant. */
  objectId?: string
}

export interface FanCurvePoint {
  flowM3s: number
  pressurePa: number
  powerW: number
  efficiency?: number
}

export interface FanModel {
  id: string
  manufacturer: string
  designation: string
  minSpeedRatio: number
  maxSpeedRatio: number
  motorPowerW: number
  price?: number
  currency: string
  preferredFlowRangeM3s: [min: number, max: number]
  source: string
  demo: boolean
  /** Only the first is used. Its points stand in ascending flow. */
  curves: { speedRpm: number; points: FanCurvePoint[] }[]
}

export interface FanResult {
  slotId: string
  modelId: string
  designation: string
  flowM3s: number
  pressurePa: number
  speedRatio: number
  powerW: number
  price?: number
  status: 'exact' | 'best-found'
}

export type FittingKind = 'transition' | 'elbow' | 'tee' | 'wye' | 'cross' | 'custom'

/** Derived from the geometry of a node, never stored. */
export interface Fitting {
  id: string
  nodeId: string
  systemId: string
  kind: FittingKind
  connectedSegmentIds: string[]
  /** Of an elbow: how far the flow is turned. */
  angleDeg?: number
  warning?: string
}

export interface BomItem {
  id: string
  group: 'duct' | 'fitting' | 'component'
  name: string
  quantity: number
  unit: 'm' | 'pcs'
  note?: string
}

export interface Clash {
  id: string
  firstObjectId: string
  secondObjectId: string
  point: Point3
  overlapVolumeM3: number
  status: 'open'
}
