export { Button } from './button.tsx'
export { Checkbox } from './checkbox.tsx'
export { classNames } from './class-names.ts'
export { copyText } from './clipboard.ts'
export { Disclosure } from './disclosure.tsx'
export { downloadFile } from './download.ts'
export { EmptyState } from './empty-state.tsx'
export { Field } from './field.tsx'
export { HelpMark } from './help-mark.tsx'
export { IconButton } from './icon-button.tsx'
export { LocaleContext, type UiLocale } from './locale.ts'
export { Menu, MenuItem, MenuSeparator, PointMenu } from './menu.tsx'
export { ModalDialog } from './modal-dialog.tsx'
export { Notice } from './notice.tsx'
export { NumberField, type NumberFieldProps } from './number-field.tsx'
export {
  formatFixed,
  formatSigned,
  formatSignificant,
  formatUpTo,
  missingValue,
  numberFieldText,
  parseNumberField,
} from './number-format.ts'
export { NumberInput } from './number-input.tsx'
export { PageFrame } from './page-frame.tsx'
export { pageStorage, readStored, removeStored, writeStored } from './page-storage.ts'
export { PanelHeading } from './panel-heading.tsx'
export { SearchBox, type SearchBoxOption, type SearchBoxProps } from './search-box.tsx'
export { Select, type SelectOption } from './select.tsx'
export { SwitchButtons } from './switch-buttons.tsx'
export { Tabs } from './tabs.tsx'
export { TextInput } from './text-input.tsx'
export { useTooltip } from './tooltip.tsx'
