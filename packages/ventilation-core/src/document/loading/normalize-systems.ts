import {
  DEFAULT_SYSTEM,
  freeSystemName,
  isDefaultSystem,
  isValidSystemColor,
  nextSystemColor,
  systemNameKey,
} from '../systems.ts'
import type { AirSystem, ProjectFile } from '../types.ts'
import { listOrEmpty } from './normalize-document.ts'

type StoredSystem = Partial<Record<keyof AirSystem, unknown>>

/** Gives every object a system, puts the Default system last and makes sure that the active one is shown. */
export function normalizeSystems(stored: ProjectFile): ProjectFile {
  const network = {
    nodes: listOrEmpty(stored.nodes),
    segments: listOrEmpty(stored.segments),
    inlineComponents: listOrEmpty(stored.inlineComponents),
    fanSlots: listOrEmpty(stored.fanSlots),
  }
  const storedSystems: (StoredSystem | null)[] = listOrEmpty(stored.systems)
  const systems: AirSystem[] = []
  const ids = new Set<string>([DEFAULT_SYSTEM.id])
  const nameKeys = new Set<string>()

  function keep(system: StoredSystem): void {
    if (!isText(system.id) || ids.has(system.id)) return
    ids.add(system.id)
    const name = isText(system.name) ? system.name.trim() : freeSystemName(nameKeys)
    nameKeys.add(systemNameKey(name))
    systems.push(repairedSystem(system, { id: system.id, name, color: nextSystemColor({ systems }) }))
  }

  for (const system of storedSystems) if (system) keep(system)
  for (const { systemId } of Object.values(network).flat()) keep({ id: systemId })
  const storedDefault = storedSystems.find(system => isText(system?.id) && isDefaultSystem(system.id))
  systems.push(repairedSystem(storedDefault ?? {}, DEFAULT_SYSTEM))

  const activeSystemId = ids.has(stored.activeSystemId) ? stored.activeSystemId : DEFAULT_SYSTEM.id
  const active = systems.find(system => system.id === activeSystemId)!
  if (active.objectsVisible === false) active.objectsVisible = true
  return { ...stored, ...network, systems, activeSystemId }
}

function repairedSystem(stored: StoredSystem, { id, name, color }: Omit<AirSystem, 'kind'>): AirSystem {
  return {
    id,
    name,
    color: isValidSystemColor(stored.color) ? stored.color.toUpperCase() : color,
    kind: stored.kind === 'exhaust' ? 'exhaust' : 'supply',
    ...(stored.objectsVisible === false && { objectsVisible: false }),
  }
}

function isText(value: unknown): value is string {
  return typeof value === 'string' && value.trim() !== ''
}
