/*
 * Draws one button for each kind of construction, with the number of its layers. A click selects
 * the kind; dragging a button onto another asks the owner to copy the layers. The dragged kind
 * lives in a ref and the highlighted target in state, and both are cleared when the drag ends.
 * Nothing is copied here: the input changes only through the callbacks.
 */
import {
  CONSTRUCTION_KINDS,
  type ConstructionKind,
  DEFAULT_CONSTRUCTION_NAMES,
  type EnvelopeInput,
} from '@marlox/thermal-core'
import { classNames, counted } from '@marlox/ui'
import { useRef, useState } from 'react'
import { ConstructionKindIcon } from '../texts/icons.tsx'
import { constructionOf } from './construction-kinds.ts'

interface ConstructionBarProps {
  input: EnvelopeInput
  onSelect: (kind: ConstructionKind) => void
  /** Asks to copy one kind's layers over another's. */
  onCopy: (source: ConstructionKind, target: ConstructionKind) => void
}

/** Switches between the constructions of a building; a button dropped on another copies its layers there. */
export function ConstructionBar({ input, onSelect, onCopy }: ConstructionBarProps) {
  // Browsers hide the transferred data while a drag is over an element, so the kind is kept here
  // for onDragOver to read.
  const dragged = useRef<ConstructionKind>(undefined)
  const [target, setTarget] = useState<ConstructionKind>()

  function end() {
    dragged.current = undefined
    setTarget(undefined)
  }

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot lay its buttons out in one row
    <div className="thermal-kinds" role="group" aria-label="Тип конструкции">
      {CONSTRUCTION_KINDS.map(kind => {
        const label = DEFAULT_CONSTRUCTION_NAMES[kind]
        const count = constructionOf(input, kind).layers.length
        // A function, since changing a ref draws nothing: the answer must be worked out at the
        // event. It refuses the button's own kind and drags that did not start on this bar.
        const accepts = () => dragged.current !== undefined && dragged.current !== kind
        return (
          <button
            key={kind}
            type="button"
            aria-pressed={kind === input.kind}
            className={classNames(kind === input.kind && 'is-active', kind === target && 'is-copy-target')}
            title={`${label}. Перетащите на другой тип, чтобы скопировать состав.`}
            draggable={count > 0}
            onClick={() => onSelect(kind)}
            onDragStart={event => {
              dragged.current = kind
              event.dataTransfer.effectAllowed = 'copy'
              event.dataTransfer.setData('application/x-marlox-construction', kind)
            }}
            onDragOver={event => {
              if (!accepts()) return
              // Without this the browser would not allow a drop here.
              event.preventDefault()
              event.dataTransfer.dropEffect = 'copy'
              setTarget(kind)
            }}
            onDragLeave={() => setTarget(undefined)}
            onDrop={event => {
              event.preventDefault()
              // Has to run before end, which clears the dragged kind.
              if (accepts()) onCopy(dragged.current!, kind)
              end()
            }}
            onDragEnd={end}
          >
            <ConstructionKindIcon kind={kind} />
            <span>{label}</span>
            {count > 0 && (
              <small role="img" aria-label={counted(count, 'слой', 'слоя', 'слоёв')}>
                {count}
              </small>
            )}
          </button>
        )
      })}
    </div>
  )
}
