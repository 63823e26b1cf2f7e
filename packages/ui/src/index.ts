export { Button } from './buttons/button.tsx'
export { IconButton } from './buttons/icon-button.tsx'
export { ignoreRestOfPress } from './buttons/ignore-rest-of-press.ts'
export { Menu, MenuItem, MenuSeparator, PointMenu } from './buttons/menu.tsx'
export { oncePerPress } from './buttons/once-per-press.ts'
export { SwitchButtons } from './buttons/switch-buttons.tsx'
export { Tabs } from './buttons/tabs.tsx'
export { classNames } from './class-names.ts'
export { copyText } from './clipboard.ts'
export { counted, wordAfter } from './count-words.ts'
export { downloadFile } from './download.ts'
export { Checkbox } from './fields/checkbox.tsx'
export { Field } from './fields/field.tsx'
export { historyDirectionOf } from './fields/history-keys.ts'
export { markUnlessPressed } from './fields/mark-unless-pressed.ts'
export { NameInput } from './fields/name-input.tsx'
export { NumberField, type NumberFieldProps } from './fields/number-field.tsx'
export { NumberInput } from './fields/number-input.tsx'
export { SearchBox, type SearchBoxOption, type SearchBoxProps } from './fields/search-box.tsx'
export { Select, type SelectOption } from './fields/select.tsx'
export { TextInput } from './fields/text-input.tsx'
export { useSearchBox } from './fields/use-search-box.ts'
export { useTyping } from './fields/use-typing.ts'
export { Disclosure } from './layout/disclosure.tsx'
export { EmptyState } from './layout/empty-state.tsx'
export { ErrorBoundary, PageFailure } from './layout/error-boundary.tsx'
export { Notice } from './layout/notice.tsx'
export { PageFrame } from './layout/page-frame.tsx'
export { PanelHeading } from './layout/panel-heading.tsx'
export { LocaleContext } from './locale.ts'
export {
  formatFixed,
  formatGiven,
  formatGivenSigned,
  formatSigned,
  formatSignificant,
  formatUpTo,
  MISSING_VALUE,
  numberFieldText,
  parseNumberField,
} from './number-format.ts'
export { ModalDialog } from './overlays/modal-dialog.tsx'
export { useTooltip } from './overlays/tooltip.tsx'
export { pageStorage, readStored, removeStored, storedKeys, writeStored } from './page-storage.ts'
