import { byId } from './lookup.ts'
import type { AirSystem, ProjectFile } from './types.ts'

export const DEFAULT_SYSTEM = {
  id: 'system-default',
  name: 'Default',
  color: '#71807D',
  kind: 'supply',
} satisfies AirSystem

export const systemPalette: readonly string[] = [
  '#29C7B8',
  '#E57438',
  '#4777D9',
  '#A764D8',
  '#D7526C',
  '#C38B27',
  '#2A9A63',
  '#237EAF',
  '#8259B6',
  '#B95079',
  '#A76A31',
  '#4C7C6B',
]

type Systems = Pick<ProjectFile, 'systems'>

export function findSystem({ systems }: Systems, systemId: string | undefined): AirSystem | undefined {
  return systems.find(system => system.id === systemId)
}

export function isDefaultSystem(systemId: string): boolean {
  return systemId === DEFAULT_SYSTEM.id
}

/** What two names that count as the same have in common. */
export function systemNameKey(name: string): string {
  return name.toLocaleLowerCase('ru')
}

export function isSameSystemName(first: string, second: string): boolean {
  return systemNameKey(first) === systemNameKey(second)
}

export function nextSystemName({ systems }: Systems): string {
  return freeSystemName(new Set(systems.map(system => systemNameKey(system.name))))
}

export function freeSystemName(takenKeys: ReadonlySet<string>): string {
  let number = 1
  while (takenKeys.has(`сеть ${number}`)) number++
  return `Сеть ${number}`
}

export function nextSystemColor({ systems }: Systems): string {
  return systemPalette[systems.filter(system => !isDefaultSystem(system.id)).length % systemPalette.length]!
}

export function isValidSystemColor(text: unknown): text is string {
  return typeof text === 'string' && /^#[0-9a-f]{6}$/i.test(text)
}

export interface SystemObjectCounts {
  nodes: number
  segments: number
  components: number
  fanSlots: number
  total: number
}

export function countSystemObjects(project: ProjectFile, systemId: string): SystemObjectCounts {
  const count = (records: { systemId: string }[]) =>
    records.filter(record => record.systemId === systemId).length
  const nodes = count(project.nodes)
  const segments = count(project.segments)
  const components = count(project.inlineComponents)
  const fanSlots = count(project.fanSlots)
  return { nodes, segments, components, fanSlots, total: nodes + segments + components + fanSlots }
}

export function systemOfObject(project: ProjectFile, objectId: string): AirSystem | undefined {
  return findSystem(project, systemIdOfObject(project, objectId))
}

export function systemIdOfObject(project: ProjectFile, objectId: string): string | undefined {
  const object =
    byId(project.nodes).get(objectId) ??
    byId(project.segments).get(objectId) ??
    byId(project.inlineComponents).get(objectId) ??
    byId(project.fanSlots).get(objectId)
  return object?.systemId
}
