import { type LucideIcon, X } from 'lucide-react'
import {
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { Button } from '../buttons/button.tsx'
import { IconButton } from '../buttons/icon-button.tsx'
import { ignoreRestOfPress } from '../buttons/ignore-rest-of-press.ts'

/** Enter chooses nothing before one has looked for something: it must not put an option's values over the user's. */
const NO_OPTION = -1

export interface SearchBoxOption {
  id: string
  name: string
  /** The line under the name. */
  detail?: string
  /** It can be pressed all the same, to learn why. */
  unavailable?: boolean
  /** Only a press takes it, no Enter after a mistyped text. Such options stand last. */
  pressOnly?: boolean
}

export interface SearchBoxProps {
  /** Names of the field and of its list. */
  label: string
  listLabel: string
  query: string
  onQuery: (text: string) => void
  open: boolean
  options: readonly SearchBoxOption[]
  onChoose: (index: number) => void
  onEscape: () => void
  onFocus?: (event: FocusEvent<HTMLInputElement>) => void
  onBlur?: () => void
  /** Asked for by a click into the field or an arrow key while the list is closed. */
  onOpen?: () => void
  busy?: boolean
  /** Status lines above and below the options. */
  head?: ReactNode
  foot?: ReactNode
  /** The arrow keys go on from the last option to the first. */
  wrap?: boolean
  placeholder?: string
  /** Shows a button that empties the field. */
  clearLabel?: string
  /** The sign in the field. */
  icon: LucideIcon
}

/** A field in which something is looked up, with the list of what was found. */
export function SearchBox({
  label,
  listLabel,
  query,
  onQuery,
  open,
  options,
  onChoose,
  onEscape,
  onFocus,
  onBlur,
  onOpen,
  busy,
  head,
  foot,
  wrap = false,
  placeholder,
  clearLabel,
  icon: Icon,
}: SearchBoxProps) {
  const listId = useId()
  const field = useRef<HTMLInputElement>(null)
  const panel = useRef<HTMLDivElement>(null)
  const [wanted, setWanted] = useState(NO_OPTION)
  const last = options.findLastIndex(({ pressOnly }) => !pressOnly)
  /** The highlighted option, which Enter takes. */
  const active = wanted <= last ? wanted : NO_OPTION

  useLayoutEffect(() => {
    if (open) panel.current!.showPopover({ source: field.current! })
    else panel.current!.hidePopover()
  }, [open])

  useLayoutEffect(() => {
    if (open) panel.current!.querySelectorAll('[role=option]')[active]?.scrollIntoView({ block: 'nearest' })
  }, [open, active])

  function reopen() {
    setWanted(NO_OPTION)
    onOpen?.()
  }

  function choose(index: number) {
    setWanted(NO_OPTION)
    onChoose(index)
  }

  /** What is typed next replaces the name that then stands in the field. */
  function endLookup(end: () => void) {
    flushSync(end)
    field.current?.select()
  }

  function press(event: KeyboardEvent) {
    if (event.key === 'Escape' && (open || query !== '')) {
      // An open list takes the key for itself; the dialog around it stays.
      if (open) event.preventDefault()
      endLookup(() => {
        setWanted(NO_OPTION)
        onEscape()
      })
    } else if (!open && onOpen && (event.key === 'ArrowDown' || event.key === 'ArrowUp')) {
      event.preventDefault()
      reopen()
    } else if (last < 0 || !open) return
    else if (event.key === 'ArrowDown') {
      event.preventDefault()
      setWanted(active < last ? active + 1 : wrap ? 0 : last)
    } else if (event.key === 'ArrowUp') {
      event.preventDefault()
      setWanted(active > 0 ? active - 1 : wrap ? last : 0)
    } else if (event.key === 'Enter' && active !== NO_OPTION) {
      event.preventDefault()
      endLookup(() => choose(active))
    }
  }

  function search(text: string) {
    setWanted(text.trim() ? 0 : NO_OPTION)
    onQuery(text)
  }

  function clear() {
    field.current!.focus()
    search('')
  }

  return (
    <div className="ui-search">
      <Icon size={14} aria-hidden className="ui-search-icon" />
      <input
        ref={field}
        className="ui-input"
        role="combobox"
        aria-label={label}
        aria-autocomplete="list"
        aria-expanded={open}
        aria-controls={listId}
        aria-activedescendant={open && active !== NO_OPTION ? `${listId}-${active}` : undefined}
        autoComplete="off"
        spellCheck={false}
        placeholder={placeholder}
        value={query}
        onChange={event => search(event.target.value)}
        onFocus={event => {
          setWanted(NO_OPTION)
          onFocus?.(event)
        }}
        onBlur={onBlur}
        onClick={() => {
          if (!open) reopen()
        }}
        onKeyDown={press}
      />
      {clearLabel && query !== '' && (
        <IconButton
          label={clearLabel}
          className="ui-search-clear"
          // The press must not leave the field, which may end the search. On the keyboard Escape does the same.
          tabIndex={-1}
          onMouseDown={event => event.preventDefault()}
          onClick={clear}
        >
          <X size={14} aria-hidden />
        </IconButton>
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: keeps the focus in the field while the list or its scroll bar is pressed */}
      <div
        ref={panel}
        popover="manual"
        className="ui-search-panel"
        aria-busy={busy}
        onMouseDown={event => event.preventDefault()}
      >
        {head && (
          <p role="status" className="ui-search-status">
            {head}
          </p>
        )}
        <div role="listbox" id={listId} aria-label={listLabel} tabIndex={-1}>
          {options.map((option, index) => (
            <Button
              key={option.id}
              variant="row"
              role="option"
              id={`${listId}-${index}`}
              tabIndex={-1}
              aria-selected={index === active}
              aria-disabled={option.unavailable || undefined}
              className="ui-search-option"
              onClick={() => {
                // A choice closes the list.
                ignoreRestOfPress()
                choose(index)
              }}
            >
              <b>{option.name}</b>
              {option.detail && <small>{option.detail}</small>}
            </Button>
          ))}
        </div>
        {foot && (
          <p role="status" className="ui-search-status">
            {foot}
          </p>
        )}
      </div>
    </div>
  )
}
