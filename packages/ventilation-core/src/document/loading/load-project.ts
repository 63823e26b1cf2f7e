import { meetsDuty } from '../../calculation/fans.ts'
import { segmentEnds } from '../lookup.ts'
import { removeOrphanJunctions, removeSegments } from '../network/removal.ts'
import type { ProjectFile } from '../types.ts'
import { normalizeProjectDocument, withoutCalculation } from './normalize-document.ts'
import { normalizeSystems } from './normalize-systems.ts'
import { calculationSchema, projectSchema } from './project-schema.ts'

export const DAMAGED_PROJECT_MESSAGE = 'Файл проекта повреждён или не удалось загрузить подложку'

/**
 * The one door for a document from outside, file or draft: repairs it, then checks all of it. `removedCount`
 * is the number of junctions that were dropped for having no duct.
 */
export function loadProject(document: unknown): { project: ProjectFile; removedCount: number } {
  const checked = repairAndCheck(document)
  const connected = removeSegments(checked, segment => !segmentEnds(checked, segment))
  return removeOrphanJunctions(hasSoundCalculation(connected) ? connected : withoutCalculation(connected))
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

/**
 * A calculation can be made again, so one that is damaged or of other ducts costs the user no project; nor does one
 * from the days when a fan could pass that doesn't deliver.
 */
function hasSoundCalculation(project: ProjectFile): boolean {
  if (!calculationSchema.safeParse(project).success) return false
  const { result, segments } = project
  if (!result) return true
  const { segmentResults, fanResults, requiredPressurePa, diagnostics } = result
  return (
    segmentResults.length === segments.length &&
    segmentResults.every(({ segmentId }, index) => segmentId === segments[index]!.id) &&
    (fanResults.every(fan => meetsDuty(fan, requiredPressurePa)) ||
      diagnostics.some(({ code }) => code === 'FAN_RANGE'))
  )
}
