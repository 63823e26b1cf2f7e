import { readStored, writeStored } from '@marlox/ui'

const STORAGE_KEY = 'luftaro.shortcuts.v1'
const ALLOWED_CODE = /^(Space|Key[A-Z]|Digit\d|F([1-9]|1[0-2]))$/

/** The order is that of the dialog, and decides who keeps a key that is stored twice. */
export const SHORTCUT_ACTIONS = [
  { action: 'select', label: 'Выбор', defaultCode: 'Space' },
  { action: 'move', label: 'Двигать', defaultCode: 'KeyM' },
  { action: 'wall', label: 'Стена', defaultCode: 'KeyW' },
  { action: 'window', label: 'Окно', defaultCode: 'KeyD' },
  { action: 'opening', label: 'Проём', defaultCode: 'KeyO' },
  { action: 'line', label: 'Воздуховод', defaultCode: 'KeyL' },
  { action: 'point', label: 'Точка вентиляции', defaultCode: 'KeyP' },
  { action: 'source', label: 'Источник', defaultCode: 'KeyU' },
  { action: 'measure', label: 'Рулетка', defaultCode: 'KeyT' },
  { action: 'component', label: 'Врезной элемент', defaultCode: 'KeyC' },
  { action: 'underlay', label: 'Импорт подложки', defaultCode: 'KeyI' },
  { action: 'sectionPlaneSettings', label: 'Настройка секущих плоскостей', defaultCode: 'KeyK' },
  { action: 'topParallel', label: 'Сверху · параллельная', defaultCode: 'KeyV' },
  { action: 'isoPerspective', label: 'Изометрия · перспектива', defaultCode: 'KeyB' },
] as const

export type ShortcutAction = (typeof SHORTCUT_ACTIONS)[number]['action']

/** The physical key of every action, so that no layout changes it; empty for an action without a key. */
export type ShortcutMap = Record<ShortcutAction, string>

export const DEFAULT_SHORTCUTS = normalizeShortcuts({})

export function normalizeShortcuts(value: unknown): ShortcutMap {
  const stored: Partial<Record<ShortcutAction, unknown>> = typeof value === 'object' && value ? value : {}
  const kept = new Map<ShortcutAction, string>()
  const isFree = (code: string) => !kept.values().some(held => held === code)
  for (const { action } of SHORTCUT_ACTIONS) {
    const code = stored[action]
    if (typeof code === 'string' && ALLOWED_CODE.test(code) && isFree(code)) kept.set(action, code)
  }
  return Object.fromEntries(
    SHORTCUT_ACTIONS.map(({ action, defaultCode }) => [
      action,
      kept.get(action) ?? (isFree(defaultCode) ? defaultCode : ''),
    ]),
  ) as ShortcutMap
}

export function loadShortcuts(): ShortcutMap {
  try {
    return normalizeShortcuts(JSON.parse(readStored(STORAGE_KEY) ?? '{}'))
  } catch {
    return DEFAULT_SHORTCUTS
  }
}

/** Tells whether the map was stored. */
export function saveShortcuts(shortcuts: ShortcutMap): boolean {
  return writeStored(STORAGE_KEY, JSON.stringify(shortcuts))
}

export function shortcutKeyLabel(code: string | undefined): string {
  return code ? code.replace(/^(Key|Digit|Numpad|Arrow)/, '') : '—'
}

export function holderOfKey(shortcuts: ShortcutMap, code: string) {
  // An on-screen keyboard sends keys without a code.
  return code === '' ? undefined : SHORTCUT_ACTIONS.find(({ action }) => shortcuts[action] === code)
}

export function keyTakenMessage(shortcuts: ShortcutMap, code: string): string {
  const holder = holderOfKey(shortcuts, code)?.label ?? 'другая команда'
  return `Клавиша ${shortcutKeyLabel(code)} уже назначена: ${holder}`
}

export function assignShortcut(
  shortcuts: ShortcutMap,
  action: ShortcutAction,
  code: string,
): { ok: true; shortcuts: ShortcutMap } | { ok: false; message: string } {
  if (!ALLOWED_CODE.test(code)) {
    return { ok: false, message: 'Назначить можно букву, цифру верхнего ряда, пробел или F1–F12' }
  }
  const holder = holderOfKey(shortcuts, code)
  if (holder && holder.action !== action) return { ok: false, message: keyTakenMessage(shortcuts, code) }
  return { ok: true, shortcuts: { ...shortcuts, [action]: code } }
}
