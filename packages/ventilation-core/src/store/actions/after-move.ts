import { byId } from '../../document/lookup.ts'
import { filterSelection } from '../../document/selection.ts'
import type { ProjectFile } from '../../document/types.ts'
import { type EditorState, NO_LINE } from '../state.ts'
import { primaryOf } from './selection-actions.ts'

export const DUCT_WITHOUT_LENGTH = 'Воздуховод не может остаться без длины'

/** The selection and the line under way, less what a move has joined to something else or split. */
export function whatIsLeft(state: EditorState, project: ProjectFile): Partial<EditorState> {
  const { nodes, segments } = state.project
  // What is joined costs a node, and what is split makes a duct.
  if (project.nodes.length === nodes.length && project.segments.length === segments.length) return {}
  const { selectedId, selectedIds, lineStartNodeId, wallSketchEditing } = state
  const left = filterSelection(project, selectedIds, wallSketchEditing)
  return {
    ...(left.length < selectedIds.length && { selectedIds: left, selectedId: primaryOf(left, selectedId) }),
    ...(lineStartNodeId !== undefined && !byId(project.nodes).has(lineStartNodeId) && NO_LINE),
  }
}
