/*
 * Shows a mixed selection as a list of groups, one for each category with members, and edits one
 * group at a time. MultiSelectionEditor sorts the selected ids into categories and keeps the open
 * group in the store; GroupEditor turns the ids of that group into records and picks the fields
 * for them. Edits then go through store actions that work on the selection, except for renames,
 * which pass ids up through renameOpenings.
 */
import { Button, counted } from '@marlox/ui'
import {
  byId,
  filterByCategory,
  type SelectionGroup,
  selectionCategories,
  wallHeightM,
  wallLengthM,
} from '@marlox/ventilation-core'
import { ChevronRight } from 'lucide-react'
import { useEditor, useEditorStore } from '../../editor-context.ts'
import { Card, Figures, PanelNotice } from '../controls/panel-parts.tsx'
import { OpeningFields } from './fields/opening-fields.tsx'
import { SectionFields } from './fields/section-fields.tsx'
import { TerminalFields } from './fields/terminal-fields.tsx'
import { massText, WallFields } from './fields/wall-fields.tsx'
import styles from './multi-selection-editor.module.css'
import { ObjectPanel, type SelectionActions } from './object-panel.tsx'

/**
 * Begins with its own space and separator because groupCount appends it directly to the counted
 * word.
 */
const FOR_ALL = ' · одно значение применяется ко всем'

/** What follows the number of a group's members: the word after 1, 2 and 5, and what an edit does. */
const COUNT_WORDS: Record<SelectionGroup, [one: string, few: string, many: string, note?: string]> = {
  ducts: ['воздуховод', 'воздуховода', 'воздуховодов', ' · ручное изменение зафиксирует сечение'],
  walls: ['стена', 'стены', 'стен', FOR_ALL],
  windows: ['окно', 'окна', 'окон', FOR_ALL],
  openings: ['проём', 'проёма', 'проёмов', FOR_ALL],
  terminals: ['терминал', 'терминала', 'терминалов', FOR_ALL],
  sources: ['· источник', '· источника', '· источников'],
  junctions: ['· соединительный узел', '· соединительных узла', '· соединительных узлов'],
  components: ['· единица оборудования', '· единицы оборудования', '· единиц оборудования'],
}

/**
 * For two walls the text is "2 стены" followed by FOR_ALL. Groups without a note, such as sources,
 * get an empty one, so that "undefined" is not printed.
 */
function groupCount(group: SelectionGroup, count: number): string {
  const [one, few, many, note = ''] = COUNT_WORDS[group]
  return counted(count, one, few, many) + note
}

/**
 * At most one group is open, and pressing the open one closes it by storing undefined. The editor
 * inside is keyed by the joined ids, so a change in the group's members mounts it anew and text
 * left in its fields does not pass to other objects.
 */
export function MultiSelectionEditor(actions: SelectionActions) {
  const project = useEditor(state => state.project)
  const selectedIds = useEditor(state => state.selectedIds)
  const activeGroup = useEditor(state => state.activeSelectionGroup)
  const setActiveGroup = useEditor(state => state.setActiveSelectionGroup)
  // Categories without members are dropped, so an active group that has lost its last member
  // simply shows nothing open.
  const groups = selectionCategories
    .map(category => ({ ...category, ids: filterByCategory(project, selectedIds, category.id) }))
    .filter(({ ids }) => ids.length > 0)

  return (
    <ObjectPanel
      caption="МНОЖЕСТВЕННЫЙ ВЫБОР"
      title={counted(selectedIds.length, 'объект', 'объекта', 'объектов')}
      deleteLabel="Удалить выбранное"
      onDelete={actions.onDeleteSelected}
    >
      <div className={styles.groups}>
        {groups.map(({ id, label, ids }) => (
          <section key={id}>
            <Button
              variant="row"
              className={styles.toggle}
              aria-expanded={id === activeGroup}
              onClick={() => setActiveGroup(id === activeGroup ? undefined : id)}
            >
              <span>{label}</span> <small>{ids.length}</small>
              <ChevronRight size={16} aria-hidden />
            </Button>
            {id === activeGroup && (
              <div key={ids.join()} className={styles.editor}>
                <small>{groupCount(id, ids.length)}</small>
                <GroupEditor group={id} ids={ids} {...actions} />
              </div>
            )}
          </section>
        ))}
      </div>
    </ObjectPanel>
  )
}

interface GroupEditorProps extends SelectionActions {
  group: SelectionGroup
  /**
   * Must be ids of records in the collection that belongs to the group, as GroupEditor looks them
   * up without a check.
   */
  ids: string[]
}

function GroupEditor({ group, ids, notify, onOpenWallCalculator, renameOpenings }: GroupEditorProps) {
  const { segments, nodes, building, floors } = useEditor(state => state.project)
  // Actions are read straight from the store, without subscribing to it; only the project above is
  // subscribed to.
  const { updateSelectedSegments, updateSelectedTerminals } = useEditorStore().getState()
  // Keeps the order of ids. The non-null assertion rests on filterByCategory having drawn the ids
  // from the same project; an id from another collection would put undefined among the members.
  const among = <Member extends { id: string }>(records?: Member[]) => ids.map(id => byId(records).get(id)!)

  switch (group) {
    // The resize function is passed on, not its result, so each selected duct computes its new
    // section from its own old one.
    case 'ducts':
      return (
        <SectionFields
          sections={among(segments).map(({ section }) => section)}
          onChange={resize => updateSelectedSegments(({ section }) => ({ section: resize(section) }))}
        />
      )
    case 'terminals':
      return (
        <TerminalFields
          terminals={among(nodes)}
          resistanceHint="При включённом диффузоре нулевое значение даст предупреждение в расчёте."
          onChange={updateSelectedTerminals}
        />
      )
    case 'walls': {
      const walls = among(building?.walls)
      // NaN is used on purpose: a wall without a mass per area or a known length turns the whole
      // sum into NaN, and massText then shows it as missing instead of giving a total that is too
      // low. A wall 16 m long and 2.75 m high has 44 m², which at 250 kg/m² adds 11000 kg. The
      // area is plain length by height, with no openings taken off.
      const massKg = walls.reduce((sum, wall) => {
        const areaM2 = (wallLengthM(building!, wall) ?? Number.NaN) * wallHeightM(wall, floors)
        return sum + (wall.massPerAreaKgM2 ?? Number.NaN) * areaM2
      }, 0)
      return (
        <>
          <WallFields walls={walls} onOpenCalculator={onOpenWallCalculator} />
          <Card>
            <Figures rows={[['Масса выбранных стен', massText(massKg, 'кг')]]} />
          </Card>
        </>
      )
    }
    // No single opening is passed as alone, so the absolute sill elevation and the window
    // calculation do not appear here, even when the group has one member.
    case 'windows':
    case 'openings':
      return (
        <OpeningFields
          kind={group === 'windows' ? 'window' : 'opening'}
          openings={among(building?.openings)}
          onRename={renameOpenings}
          notify={notify}
        />
      )
    // Sources, junctions and components end here: they can be listed and deleted with the
    // selection, but have no common fields.
    default:
      return (
        <PanelNotice>Общие редактируемые свойства для этой группы появятся в следующем этапе.</PanelNotice>
      )
  }
}
