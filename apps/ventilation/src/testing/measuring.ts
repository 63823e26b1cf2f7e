import type { EditorState, Measurement } from '@marlox/ventilation-core'

/** The state of a tool that shows 1234 mm and takes a typed value. */
export function measuring(
  owner: Measurement['owner'],
  inputKind?: Measurement['inputKind'],
): Partial<EditorState> {
  return {
    tool: owner,
    measurement: { owner, inputKind, label: '', valueMm: 1234, editable: true, state: 'live' },
  }
}
