import { execFileSync } from 'node:child_process'
import { readdirSync, readFileSync } from 'node:fs'

interface RunningProcess {
  pid: number
  parent: number
  command: string
}

const WINDOWS_LIST =
  'Get-CimInstance Win32_Process | ForEach-Object { $_.ProcessId, $_.ParentProcessId, $_.CommandLine -join " " }'

/** The processes that run now, as each system tells of them without any further package. */
function runningProcesses(): RunningProcess[] {
  return listing().flatMap(line => {
    const [, pid, parent, command = ''] = /^\s*(\d+)\s+(\d+)\s*(.*)/.exec(line) ?? []
    return pid ? { pid: Number(pid), parent: Number(parent), command } : []
  })
}

/** Every process that a process has started, directly or not. */
export function descendants(pid: number): RunningProcess[] {
  const processes = runningProcesses()
  const found = processes.filter(({ parent }) => parent === pid)
  for (const ancestor of found) found.push(...processes.filter(({ parent }) => parent === ancestor.pid))
  return found
}

/** The processes whose command line names a folder, whoever has started them. */
export function runningIn(folder: string): RunningProcess[] {
  return runningProcesses().filter(({ command }) => command.includes(folder))
}

/** Those of the processes that have not ended yet. */
export function stillRunning(processes: RunningProcess[]): RunningProcess[] {
  return runningProcesses().filter(({ pid }) => processes.some(started => started.pid === pid))
}

/** For each process its number, that of its parent, and its command line. */
function listing(): string[] {
  const linesOf = (program: string, ...args: string[]) =>
    execFileSync(program, args, { encoding: 'utf8' }).split('\n')
  if (process.platform === 'win32') return linesOf('powershell', '-NoProfile', '-Command', WINDOWS_LIST)
  if (process.platform !== 'linux') return linesOf('ps', '-eo', 'pid=,ppid=,command=')
  return readdirSync('/proc').flatMap(pid => {
    try {
      const status = readFileSync(`/proc/${pid}/stat`, 'utf8')
      const [state, parent] = status.slice(status.lastIndexOf(')') + 2).split(' ')
      // One that has ended may still wait to be noticed by its parent.
      if (state === 'Z') return []
      return `${pid} ${parent} ${readFileSync(`/proc/${pid}/cmdline`, 'utf8').replaceAll('\0', ' ')}`
    } catch {
      // It is no process, or has ended meanwhile.
      return []
    }
  })
}
