import { formatUpTo } from './number-format.ts'

const plural = new Intl.PluralRules('ru')

/** The Russian word in the form that its count asks for: `wordAfter(2, 'стена', 'стены', 'стен')` is "стены". */
export function wordAfter(count: number, one: string, few: string, many: string): string {
  const rule = plural.select(count)
  if (rule === 'one') return one
  return rule === 'many' ? many : few
}

/** The count with its word: "2 стены". */
export function counted(count: number, one: string, few: string, many: string): string {
  return `${formatUpTo(count, 3)} ${wordAfter(count, one, few, many)}`
}
