import { type Verdict, verdictOf } from '../calculation/verdict.ts'
import type { ProjectFile } from '../document/types.ts'

/** The verdict in the words of the files, with its reasons below it. */
export function statusOf(project: ProjectFile): { tone: Verdict['tone']; lines: string[] } {
  const { tone, reasons } = verdictOf(project)
  return { tone, lines: [tone === 'risk' ? 'Требует исправлений' : 'Расчёт выполнен', ...reasons] }
}
