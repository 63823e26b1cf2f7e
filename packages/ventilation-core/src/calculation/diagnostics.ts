import { displayName } from '../document/display-name.ts'
import type { DuctSegment, NetworkNode } from '../document/types.ts'
import type { NetworkDiagnostic, NetworkDiagnosticCode } from './types.ts'

type Level = NetworkDiagnostic['level']

/** The diagnostics whose level and words never vary. */
const PLAIN = {
  NO_SOURCE: [
    'error',
    'В системе отсутствует источник воздуха. Выберите точку и назначьте ей тип «Источник».',
  ],
  EXTRA_SOURCE: [
    'warning',
    'Учтён только первый источник сети. Уберите этот или начертите для него отдельную сеть.',
  ],
  LOOP_SOLVER: ['warning', 'Кольцевая часть не рассчитывается: замыкающий участок принят без расхода.'],
  TERMINAL_MULTIPLE_CONNECTION: [
    'error',
    'Терминал присоединён к нескольким воздуховодам. Оставьте одно подключение.',
  ],
  DIFFUSER_K_NEGATIVE: [
    'warning',
    'Коэффициент сопротивления диффузора не может быть отрицательным; потеря принята нулевой.',
  ],
  DIFFUSER_K_MISSING: ['warning', 'У диффузора не задан коэффициент сопротивления; потеря принята нулевой.'],
  NO_FAN_SLOT: ['warning', 'Место установки вентилятора не задано; рассчитаны только потери сети.'],
  FAN_RANGE: ['error', 'Демонстрационный каталог не содержит вентилятора для требуемой рабочей точки.'],
  DEMO_CATALOG: [
    'warning',
    'Подбор выполнен по синтетическому демонстрационному каталогу. Не использовать результат в рабочем проекте.',
  ],
  VELOCITY_NOTICE: [
    'warning',
    'Высокая скорость требует отдельной проверки шума. Это предупреждение не является акустическим расчётом.',
  ],
} satisfies Partial<Record<NetworkDiagnosticCode, [Level, string]>>

export function diagnostic(code: keyof typeof PLAIN, objectId?: string): NetworkDiagnostic {
  const [level, message] = PLAIN[code]
  return { level, code, message, ...(objectId !== undefined && { objectId }) }
}

const plural = new Intl.PluralRules('ru')
const POINT_WORDS: Partial<Record<Intl.LDMLPluralRule, string>> = { one: 'точка', few: 'точки' }

export function disconnectedDiagnostic(nodeCount: number, objectId: string): NetworkDiagnostic {
  const points = `${nodeCount} ${POINT_WORDS[plural.select(nodeCount)] ?? 'точек'}`
  return {
    level: 'error',
    code: 'DISCONNECTED',
    message: `Несоединённая часть сети: ${points}. Нажмите, чтобы показать и удалить или соединить её.`,
    objectId,
  }
}

/** What can't be built, though it can be calculated. */
const UNBUILDABLE = {
  NO_FLOW: 'нет расхода воздуха. Поставьте терминал с расходом или удалите лишний участок.',
  MIXED_TERMINALS: 'приток и вытяжка присоединены к одному вентилятору. Начертите для них отдельные сети.',
  FOLDED_DUCT: 'участок идёт назад внутри соседнего. Удалите его или проведите иначе.',
} satisfies Partial<Record<NetworkDiagnosticCode, string>>

export function unbuildableDiagnostic(
  code: keyof typeof UNBUILDABLE,
  object: NetworkNode | DuctSegment,
): NetworkDiagnostic {
  const message = `${displayName(object)}: ${UNBUILDABLE[code]}`
  return { level: 'warning', code, message, objectId: object.id }
}

export function velocityDiagnostic(segment: DuctSegment, velocityMs: number): NetworkDiagnostic {
  const name = displayName(segment)
  return segment.sizeMode === 'fixed'
    ? {
        level: 'error',
        code: 'FIXED_VELOCITY',
        message: `${name}: фиксированное сечение превышает допустимую скорость.`,
        objectId: segment.id,
      }
    : {
        level: 'warning',
        code: 'VELOCITY_LIMIT',
        message: `${name}: скорость ${velocityMs.toFixed(2)} м/с выше допустимой.`,
        objectId: segment.id,
      }
}

export function frictionDiagnostic(segment: DuctSegment, frictionPaM: number): NetworkDiagnostic {
  return {
    level: segment.sizeMode === 'fixed' ? 'error' : 'warning',
    code: 'FRICTION',
    message: `${displayName(segment)}: удельные потери ${frictionPaM.toFixed(2)} Па/м.`,
    objectId: segment.id,
  }
}

export function hasNoError(diagnostics: readonly NetworkDiagnostic[]): boolean {
  return diagnostics.every(({ level }) => level !== 'error')
}

/** A large network has hundreds of warnings, most of them of friction. Neither may hide what weighs more. */
export function errorsFirst(diagnostics: readonly NetworkDiagnostic[]): NetworkDiagnostic[] {
  const {
    error = [],
    warning = [],
    friction = [],
    info = [],
  } = Object.groupBy(diagnostics, ({ level, code }) =>
    level === 'warning' && code === 'FRICTION' ? 'friction' : level,
  )
  return [...error, ...warning, ...friction, ...info]
}
