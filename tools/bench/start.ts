/**
 * From the command to the home page, step by step: an installation's first start, then the median of later ones.
 * Beside it stands the start of a bare Node process on the same machine.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { projectRoot } from '../project.ts'

const LATER_STARTS = 7

interface Mark {
  name: string
  at: number
}

/** Starts the built program, ends it when the home page is there, and gives the milliseconds of every step. */
async function startSteps(root: string): Promise<Map<string, number>> {
  const command = Date.now()
  const program = spawn(process.execPath, [join(projectRoot, 'dist/app/main-chromium.js')], {
    env: { ...process.env, MARLOX_DESKTOP_TEST_ROOT: root },
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
  })
  const [marks] = (await once(program, 'message')) as [Mark[]]
  program.kill()
  await once(program, 'exit')
  const steps = new Map<string, number>()
  let before = command
  for (const { name, at } of marks) {
    steps.set(name, at - before)
    before = at
  }
  return steps.set('whole start', before - command)
}

async function bareNode(): Promise<number> {
  const command = performance.now()
  await once(spawn(process.execPath, ['--eval', '0']), 'exit')
  return performance.now() - command
}

const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1]!
const milliseconds = (value: number) => `${value.toFixed(0).padStart(7)} ms`

const root = mkdtempSync(join(tmpdir(), 'marlox-start-'))
try {
  const first = await startSteps(root)
  const later: Map<string, number>[] = []
  const bare: number[] = []
  for (let start = 0; start < LATER_STARTS; start++) {
    later.push(await startSteps(root))
    bare.push(await bareNode())
  }
  console.log(`${''.padEnd(22)}first start   later`)
  for (const [name, time] of first) {
    console.log(
      name.padEnd(22) + milliseconds(time) + milliseconds(median(later.map(steps => steps.get(name)!))),
    )
  }
  console.log('bare Node process'.padEnd(32) + milliseconds(median(bare)))
} finally {
  rmSync(root, { recursive: true, force: true })
}
