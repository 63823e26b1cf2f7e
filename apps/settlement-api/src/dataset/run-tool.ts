import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { workspace } from './runtime-paths.ts'

/** Runs one of the tools beside this file as a program of its own; it tells of its failure itself. */
export function runTool(name: string, args: string[], output: 'inherit' | 'ignore' = 'inherit'): void {
  const { status } = spawnSync(process.execPath, [join(import.meta.dirname, `${name}.ts`), ...args], {
    cwd: workspace,
    stdio: ['ignore', output, 'inherit'],
  })
  if (status !== 0) throw new Error(`The dataset does not pass ${name}`)
}
