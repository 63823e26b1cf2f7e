import { holdsItsCalculation } from '../../calculation/run.ts'
import { segmentEnds } from '../lookup.ts'
import { removeOrphanJunctions, removeSegments } from '../network/removal.ts'
import type { ProjectFile } from '../types.ts'
import { nameStoreys } from './name-storeys.ts'
import { normalizeProjectDocument, withoutCalculation } from './normalize-document.ts'
import { normalizeSystems } from './normalize-systems.ts'
import { projectSchema } from './project-schema.ts'

export const DAMAGED_PROJECT_MESSAGE = 'Файл проекта повреждён или не удалось загрузить подложку'

/**
 * The one door for a document from outside: repairs it, checks all of it, and keeps its calculation only if that is
 * what the document gives today. It can be made again, so a wrong one costs the user no project.
 */
export function loadProject(document: unknown): ProjectFile {
  const { project } = repairProject(document)
  return holdsItsCalculation(project) ? project : withoutCalculation(project)
}

/**
 * The document as it can be edited, with the calculation that it came with. `removedCount` is the number of junctions
 * that were dropped for having no duct.
 */
export function repairProject(document: unknown): { project: ProjectFile; removedCount: number } {
  const checked = repairAndCheck(document)
  const joined = removeSegments(checked, segment => !segmentEnds(checked, segment))
  return removeOrphanJunctions(nameStoreys(joined))
}

function repairAndCheck(document: unknown): ProjectFile {
  try {
    const repaired = normalizeSystems(normalizeProjectDocument(document as ProjectFile))
    const project = projectSchema.parse(repaired) as unknown as ProjectFile
    if (!hasUniqueIds(project)) throw new Error('An id stands twice')
    return project
  } catch (cause) {
    throw new Error(DAMAGED_PROJECT_MESSAGE, { cause })
  }
}

/** Selections, results and references name an object by nothing but its id. */
function hasUniqueIds(project: ProjectFile): boolean {
  const { floors, underlays, nodes, segments, inlineComponents, fanSlots, building } = project
  const { vertices = [], walls = [], openings = [] } = building ?? {}
  const objects = [floors, underlays, nodes, segments, inlineComponents, fanSlots, vertices, walls, openings]
  const ids = objects.flat().map(({ id }) => id)
  return new Set(ids).size === ids.length
}
