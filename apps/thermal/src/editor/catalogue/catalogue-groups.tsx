import { Button, classNames } from '@marlox/ui'
import { Plus } from 'lucide-react'
import type { KeyboardEvent } from 'react'
import { Fragment, useRef } from 'react'
import type { CatalogueEntry } from '../../library/entry.ts'
import { catalogueBandIndex, catalogueBands } from '../../texts/catalogue.ts'
import type { CatalogueMode } from './catalogue-mode.ts'

interface CatalogueGroupsProps {
  /** The groups that have entries, with their number. */
  groups: ReadonlyMap<CatalogueEntry['group'], number>
  /** The group that was opened last. */
  current: CatalogueEntry['group']
  /** A search goes over all groups, so that none is marked. */
  searching: boolean
  mode: CatalogueMode
  onOpen: (group: CatalogueEntry['group']) => void
  onEnterResults: () => void
  onCustom: () => void
}

export function CatalogueGroups({
  groups,
  current,
  searching,
  mode,
  onOpen,
  onEnterResults,
  onCustom,
}: CatalogueGroupsProps) {
  const list = useRef<HTMLElement>(null)
  const names = [...groups.keys()]

  function press(event: KeyboardEvent, index: number) {
    const step = event.key === 'ArrowDown' ? 1 : event.key === 'ArrowUp' ? -1 : 0
    if (step !== 0) {
      event.preventDefault()
      const next = (index + step + names.length) % names.length
      onOpen(names[next]!)
      list.current!.querySelectorAll('button')[next]!.focus()
    } else if (event.key === 'ArrowRight') {
      event.preventDefault()
      onEnterResults()
    }
  }

  return (
    <div className="thermal-catalogue-groups">
      <nav ref={list} aria-label="Группы материалов">
        {names.map((name, index) => {
          const band = catalogueBandIndex(name)
          const previous = names[index - 1]
          const active = name === current && !searching
          const startsBand = previous === undefined || catalogueBandIndex(previous) !== band
          return (
            <Fragment key={name}>
              {startsBand && band >= 0 && <h3>{catalogueBands[band]}</h3>}
              <Button
                variant="row"
                className={classNames(active && 'is-active')}
                aria-pressed={active}
                tabIndex={name === current ? 0 : -1}
                onClick={() => onOpen(name)}
                onKeyDown={event => press(event, index)}
              >
                <span>{name}</span>
                <small>{groups.get(name)}</small>
              </Button>
            </Fragment>
          )
        })}
      </nav>
      <Button
        title={
          mode === 'add'
            ? 'Добавить свой материал и задать его параметры'
            : 'Выбрать свой материал и задать его параметры'
        }
        onClick={onCustom}
      >
        <Plus size={15} aria-hidden /> Свой материал
      </Button>
    </div>
  )
}
