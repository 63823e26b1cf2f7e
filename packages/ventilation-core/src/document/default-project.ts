import { BASE_LEVEL } from './levels.ts'
import { DEFAULT_SYSTEM } from './systems.ts'
import type { CalculationScenario, DuctSegment, NetworkNode, ProjectFile, ProjectSettings } from './types.ts'

export const DEFAULT_SETTINGS: ProjectSettings = {
  microAngleDeg: 5,
  mountingClearanceMm: 50,
  unitSystem: 'si',
  normativeProfile: 'ru-open',
}

export const DEFAULT_SCENARIO: CalculationScenario = {
  id: 'scenario-main',
  name: 'Рабочий режим',
  mode: 'sizing',
  sectionMode: 'standard',
  profile: 'pressure',
  fanCriterion: 'power',
  maxVelocityMs: 6,
  maxFrictionPaM: 1.2,
  maxTotalPressurePa: 1000,
  maxAspectRatio: 4,
}

/** What a duct is when it has just been drawn. */
export const DEFAULT_DUCT = {
  section: { shape: 'round', diameterMm: 250 },
  sizeMode: 'auto',
  material: 'galvanized-steel',
  roughnessMm: 0.1,
  insulationMm: 0,
} satisfies Partial<DuctSegment>

const LOADED_AT = new Date().toISOString()

export function createDefaultProject(): ProjectFile {
  const systemId = 'sys-p1'
  const node = (id: string, x: number, y: number, more?: Partial<NetworkNode>): NetworkNode => ({
    id,
    systemId,
    position: { x, y, z: 3 },
    kind: 'junction',
    ...more,
  })
  const duct = (id: string, startNodeId: string, endNodeId: string): DuctSegment => ({
    id,
    systemId,
    startNodeId,
    endNodeId,
    ...DEFAULT_DUCT,
  })
  return {
    schemaVersion: '1.0',
    engineVersion: '0.1.0',
    id: crypto.randomUUID(),
    name: 'Офис — приточная система П1',
    createdAt: LOADED_AT,
    updatedAt: LOADED_AT,
    locale: 'ru',
    settings: DEFAULT_SETTINGS,
    floors: [BASE_LEVEL, { id: 'layer-1', name: 'Уровень 1', elevationM: 3 }],
    systems: [{ id: systemId, name: 'П1', color: '#29C7B8', kind: 'supply' }, DEFAULT_SYSTEM],
    activeFloorId: BASE_LEVEL.id,
    activeSystemId: systemId,
    underlays: [],
    nodes: [
      node('n0', -6, 0, { kind: 'source', name: 'Установка' }),
      node('n1', -2, 0),
      node('n2', 3, 0),
      node('n3', 7, 0, { kind: 'supply', name: 'Диффузор 1', airflowLps: 180 }),
      node('n4', 3, 4, { kind: 'supply', name: 'Диффузор 2', airflowLps: 140 }),
      node('n5', -2, -4, { kind: 'supply', name: 'Решётка 3', airflowLps: 220 }),
    ],
    segments: [
      duct('s0', 'n0', 'n1'),
      duct('s1', 'n1', 'n2'),
      duct('s2', 'n2', 'n3'),
      duct('s3', 'n2', 'n4'),
      duct('s4', 'n1', 'n5'),
    ],
    inlineComponents: [],
    fanSlots: [{ id: 'fan-slot-1', systemId, segmentId: 's0', positionRatio: 0.35, fixedModel: false }],
    scenarios: [DEFAULT_SCENARIO],
    activeScenarioId: DEFAULT_SCENARIO.id,
    guidePoints: [],
    clashes: [],
  }
}
