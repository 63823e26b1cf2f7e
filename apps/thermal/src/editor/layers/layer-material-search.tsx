import { normalizeClimateQuery } from '@marlox/climate-selector'
import {
  materialCatalogue,
  materialDisplayCategory,
  materialDisplayName,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { Button, classNames, TextInput } from '@marlox/ui'
import { type KeyboardEvent, useRef, useState } from 'react'

const RESULT_LIMIT = 10

interface LayerMaterialSearchProps {
  /** The material in use. */
  material?: ThermalMaterial
  onSelect: (material: ThermalMaterial) => void
  onCustom: () => void
  label?: string
}

/** A small field that looks a material up in the catalogue by its name or category. */
export function LayerMaterialSearch({
  material,
  onSelect,
  onCustom,
  label = 'Материал слоя',
}: LayerMaterialSearchProps) {
  const { id, name = '' } = material ?? {}
  const [text, setText] = useState(name)
  const [open, setOpen] = useState(false)
  const [active, setActive] = useState(0)
  const closing = useRef(0)
  const results = open ? findMaterials(text) : []

  const materialKey = `${id}\n${name}`
  const [shownKey, setShownKey] = useState(materialKey)
  if (shownKey !== materialKey) {
    setShownKey(materialKey)
    setText(name)
  }

  function choose(chosen: ThermalMaterial) {
    onSelect(chosen)
    setText(chosen.name)
    setOpen(false)
  }

  function press(event: KeyboardEvent) {
    if (event.key === 'Escape') setOpen(false)
    else if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      event.preventDefault()
      const next = active + (event.key === 'ArrowDown' ? 1 : -1)
      setActive(Math.max(0, Math.min(results.length - 1, next)))
    } else if (event.key === 'Enter' && results[active]) {
      event.preventDefault()
      choose(results[active])
    }
  }

  return (
    <div className="thermal-material-search">
      <TextInput
        label={label}
        spellCheck={false}
        value={text}
        onFocus={event => {
          cancelAnimationFrame(closing.current)
          event.target.select()
          setOpen(true)
        }}
        onBlur={() => {
          closing.current = requestAnimationFrame(() => setOpen(false))
        }}
        onChange={typed => {
          setText(typed)
          setOpen(true)
          setActive(0)
        }}
        onKeyDown={press}
      />
      {open && (
        // biome-ignore lint/a11y/noStaticElementInteractions: keeps the focus in the field while an entry is pressed
        <div className="thermal-material-list" onMouseDown={event => event.preventDefault()}>
          {results.map((result, index) => (
            <Button
              key={result.id}
              variant="row"
              tabIndex={-1}
              className={classNames('ui-search-option', index === active && 'is-active')}
              onClick={() => choose(result)}
            >
              <b>{materialDisplayName(result)}</b>
              <small>{materialDisplayCategory(result)}</small>
            </Button>
          ))}
          <Button
            variant="row"
            tabIndex={-1}
            className="ui-search-option"
            onClick={() => {
              onCustom()
              setText('Свой материал')
              setOpen(false)
            }}
          >
            + Свой материал
          </Button>
        </div>
      )}
    </div>
  )
}

function findMaterials(text: string): ThermalMaterial[] {
  const query = normalizeClimateQuery(text)
  return materialCatalogue
    .filter(({ name, category }) => normalizeClimateQuery(`${name} ${category}`).includes(query))
    .slice(0, RESULT_LIMIT)
}
