import type { ProjectFile } from '../document/types.ts'
import type { EditorState } from './state.ts'

/**
 * The document as it is without the line under way: less the junction that the line's first click made and no
 * duct uses yet. The history keeps only such documents, for no line is under way when one of them comes back.
 */
export function withoutLoneLineStart({
  project,
  lineStartNodeId,
  lineStartCreated,
}: EditorState): ProjectFile {
  if (!lineStartCreated) return project
  // A start that the user has made a terminal or moved onto a duct meanwhile is no longer the line's to remove.
  const index = project.nodes.findIndex(
    ({ id, kind }) =>
      id === lineStartNodeId &&
      kind === 'junction' &&
      !project.segments.some(({ startNodeId, endNodeId }) => startNodeId === id || endNodeId === id),
  )
  return index < 0 ? project : { ...project, nodes: project.nodes.toSpliced(index, 1) }
}
