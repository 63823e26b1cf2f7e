import { useState } from 'react'

/** Reports an edit. The promise settles once the page shows what became of it; failures are told elsewhere. */
export type Edit<Value> = (value: Value) => Promise<void>

/**
 * The value for a field whose edits are stored one by one: the stored value, except while the field's last edit is
 * on its way. Answers to its earlier edits would otherwise take back what was typed since.
 */
export function useOwnEdits<Value>(
  stored: Value,
  onChange: Edit<Value>,
): [Value, (value: Value, store?: Edit<Value>) => void] {
  const [own, setOwn] = useState<{ value: Value }>()
  function send(value: Value, store = onChange) {
    const edit = { value }
    setOwn(edit)
    void store(value).then(() => setOwn(last => (last === edit ? undefined : last)))
  }
  return [own ? own.value : stored, send]
}
