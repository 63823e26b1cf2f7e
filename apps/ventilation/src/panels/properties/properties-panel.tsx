/*
 * Chooses what the properties panel shows for the current selection. SelectionView splits between
 * several objects, one and none, and ObjectView finds out what kind of object a single id belongs
 * to. The rename question is rendered beside the selection's view and not inside it, so it stays
 * open when that view is replaced.
 */
import { byId } from '@marlox/ventilation-core'
import { useEditor } from '../../editor-context.ts'
import { EmptyInspector } from '../controls/placeholders.tsx'
import { OpeningView, WallView } from './building-views.tsx'
import { MultiSelectionEditor } from './multi-selection-editor.tsx'
import { ComponentView, NodeView, SegmentView } from './network-views.tsx'
import type { SelectionActions } from './object-panel.tsx'
import { useOpeningRename } from './opening-rename.tsx'
import { UnderlayView } from './underlay-view.tsx'

export function PropertiesPanel(actions: Omit<SelectionActions, 'renameOpenings'>) {
  const { renameOpenings, question } = useOpeningRename(actions.notify)
  return (
    <>
      <SelectionView {...actions} renameOpenings={renameOpenings} />
      {question}
    </>
  )
}

function SelectionView(actions: SelectionActions) {
  const several = useEditor(state => state.selectedIds.length > 1)
  const id = useEditor(state => state.selectedId)
  if (several) return <MultiSelectionEditor {...actions} />
  // What was typed for one object must not stand in the fields of the next.
  return id === undefined ? <EmptyInspector /> : <ObjectView key={id} id={id} {...actions} />
}

/**
 * An id does not tell its kind, so the collections are tried in turn and the first match decides.
 * An id found in none of them, as after its object has been removed, ends in the empty panel.
 */
function ObjectView({ id, ...actions }: SelectionActions & { id: string }) {
  const { underlays, building, segments, nodes, inlineComponents } = useEditor(state => state.project)
  const underlay = byId(underlays).get(id)
  if (underlay) return <UnderlayView underlay={underlay} />
  const opening = byId(building?.openings).get(id)
  if (opening) return <OpeningView opening={opening} {...actions} />
  const segment = byId(segments).get(id)
  if (segment) return <SegmentView segment={segment} {...actions} />
  const wall = byId(building?.walls).get(id)
  // The test for building narrows its type for WallView, which needs the building as well as the
  // wall.
  if (building && wall) return <WallView building={building} wall={wall} {...actions} />
  const node = byId(nodes).get(id)
  if (node) return <NodeView node={node} {...actions} />
  const component = byId(inlineComponents).get(id)
  return component ? <ComponentView component={component} {...actions} /> : <EmptyInspector />
}
