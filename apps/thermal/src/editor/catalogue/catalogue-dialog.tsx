import {
  type CatalogueScope,
  type EnvelopeLayer,
  isCompositeLayer,
  type OperationCondition,
} from '@marlox/thermal-core'
import { TextInput } from '@marlox/ui'
import { Search } from 'lucide-react'
import { type KeyboardEvent, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { customEntry } from '../../library/custom-material.ts'
import { type CatalogueEntry, catalogueGroups, OWN_GROUP } from '../../library/entry.ts'
import { entryForLayer } from '../../library/entry-for-layer.ts'
import { searchCatalogue } from '../../library/search.ts'
import { CatalogueDetails } from './catalogue-details.tsx'
import { CatalogueGroups } from './catalogue-groups.tsx'
import type { CatalogueMode } from './catalogue-mode.ts'
import { CatalogueResults } from './catalogue-results.tsx'

interface CatalogueDialogProps {
  operationCondition: OperationCondition
  /** Its entry is shown first. */
  currentLayer?: EnvelopeLayer
  mode: CatalogueMode
  onSelect: (entry: CatalogueEntry) => void
  /** Opens the editor of the current layer's make-up. */
  onConfigureCurrent?: () => void
  selectionScope?: CatalogueScope
  customMaterialName?: string
}

/** The material library: groups, a search over all of them, and everything known about an entry. */
export function CatalogueDialog({
  operationCondition,
  currentLayer,
  mode,
  onSelect,
  onConfigureCurrent,
  selectionScope = 'all',
  customMaterialName = 'Свой материал',
}: CatalogueDialogProps) {
  const current = useMemo(() => entryForLayer(currentLayer), [currentLayer])
  const groups = useMemo(() => countGroups(current, selectionScope), [current, selectionScope])
  const [query, setQuery] = useState('')
  const [group, setGroup] = useState(() => startGroup(groups, current))
  const [selectedId, setSelectedId] = useState(current?.id)
  const root = useRef<HTMLDivElement>(null)
  const searchBox = useRef<HTMLInputElement>(null)

  const results = useMemo(
    () => searchCatalogue(query, group, current, selectionScope),
    [query, group, current, selectionScope],
  )
  const selected = results.find(entry => entry.id === selectedId)
  const shown = selected ?? results[0]
  const searching = query.trim() !== ''

  useEffect(() => searchBox.current!.focus({ preventScroll: true }), [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is marked in the panes changes with these
  useLayoutEffect(() => {
    for (const marked of root.current!.querySelectorAll('.is-active'))
      marked.scrollIntoView({ block: 'nearest' })
  }, [shown, group])

  function search(text: string) {
    setQuery(text)
    setSelectedId(undefined)
  }

  function openGroup(next: EntryGroup) {
    setGroup(next)
    search('')
  }

  function chooseCustom() {
    onSelect(customEntry(customMaterialName))
  }

  function pressInSearch(event: KeyboardEvent) {
    const step = event.key === 'ArrowDown' ? 1 : event.key === 'ArrowUp' ? -1 : 0
    if (step === 0 && event.key !== 'Enter') return
    event.preventDefault()
    if (step !== 0) {
      if (shown) setSelectedId((results[results.indexOf(shown) + step] ?? shown).id)
      return
    }
    // The first entry of a group that nobody has looked for is no choice.
    const chosen = searching ? shown : selected
    if (chosen) onSelect(chosen)
  }

  return (
    <section ref={root} className="thermal-catalogue" aria-label="Каталог материалов и конструкций">
      <div className="thermal-catalogue-search">
        <Search size={16} aria-hidden />
        <TextInput
          ref={searchBox}
          label="Поиск по каталогу материалов"
          placeholder="Материал, изделие или конструкция — например, кир, блок, каркас…"
          spellCheck={false}
          value={query}
          onChange={search}
          onKeyDown={pressInSearch}
        />
        <output>{results.length} найдено</output>
      </div>
      <CatalogueGroups
        groups={groups}
        current={group}
        searching={searching}
        mode={mode}
        onOpen={openGroup}
        onEnterResults={() => root.current!.querySelector<HTMLElement>('[role=option]')?.focus()}
        onCustom={chooseCustom}
      />
      <CatalogueResults
        results={results}
        shown={shown}
        withFamilies={!searching}
        onShow={entry => setSelectedId(entry.id)}
        onChoose={onSelect}
        onCustom={chooseCustom}
      />
      <div className="thermal-catalogue-details">
        {shown && (
          <CatalogueDetails
            key={shown.id}
            entry={shown}
            operationCondition={operationCondition}
            mode={mode}
            onChoose={() => onSelect(shown)}
            configurable={
              onConfigureCurrent && currentLayer && isCompositeLayer(currentLayer) && shown.id === current?.id
                ? { kind: currentLayer.kind, onConfigure: onConfigureCurrent }
                : undefined
            }
          />
        )}
      </div>
    </section>
  )
}

type EntryGroup = CatalogueEntry['group']

function countGroups(current: CatalogueEntry | undefined, scope: CatalogueScope): Map<EntryGroup, number> {
  const groups: readonly EntryGroup[] = [OWN_GROUP, ...catalogueGroups]
  const counts = groups.map(group => [group, searchCatalogue('', group, current, scope).length] as const)
  return new Map(counts.filter(([, count]) => count > 0))
}

function startGroup(groups: Map<EntryGroup, number>, current: CatalogueEntry | undefined): EntryGroup {
  const names = [...groups.keys()]
  return names.find(name => name === current?.group) ?? names[0]!
}
