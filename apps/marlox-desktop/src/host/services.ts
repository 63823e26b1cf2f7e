import { statSync } from 'node:fs'
import { dirname, join } from 'node:path'
import type { Service, Shell } from '../shell/shell.ts'
import { isDiskFull } from './disk-space.ts'

/** The longest that the local data service may take to start. */
const START = 40_000
/** How many times its size a database needs on the disk while its search index is made. */
const INDEXING = 4

/** The host's service processes, whose modules lie in `folder`. */
export function openServices(shell: Shell, folder: string, log: (message: unknown) => void) {
  const running: Service[] = []
  let killed = false
  let localDataLost = () => {}

  function start(name: string, module: string, args: string[], environment = {}): Service {
    const service = shell.startService(join(folder, module), args, { name, environment })
    running.push(service)
    service.onOutput(text => {
      process.stdout.write(text)
      log(text)
    })
    return service
  }

  return {
    /** Starts the local data service and gives its port. */
    startLocalData(site: string, databases: string[], searchIndex: string, token: string): Promise<number> {
      const args = [site, JSON.stringify(databases), searchIndex]
      const service = start('Marlox local data', 'local-service.js', args, { MARLOX_LOCAL_TOKEN: token })
      let hasStarted = false
      return new Promise((resolve, reject) => {
        const late = setTimeout(() => reject(new Error('Local service timeout')), START)
        service.onMessage(message => {
          clearTimeout(late)
          hasStarted = true
          resolve((message as { port: number }).port)
        })
        service.onExit(code => {
          clearTimeout(late)
          if (!hasStarted) return reject(new Error(`Local service exited ${code}`))
          if (killed) return
          log(`Local service exited ${code}; pages are unavailable until a restart`)
          localDataLost()
        })
      })
    },

    /** Hears that the local data service has ended by itself after a good start. */
    onLocalDataLost(f: () => void): void {
      localDataLost = f
    },

    /** Has the search index made, unless that would take from the pages the room for what they store. */
    startIndexing(site: string, database: string, searchIndex: string): void {
      if (isDiskFull(dirname(searchIndex), INDEXING * statSync(database).size)) {
        log('No room for a search index; direct search remains available')
        return
      }
      const args = [site, database, searchIndex]
      const service = start('Marlox search indexing', 'search-index-service.js', args)
      service.onMessage(progress => {
        const { status, rows } = progress as { status: string; rows: number }
        if (status === 'ready' || rows % 25_000 === 0) log(`Search index ${JSON.stringify(progress)}`)
      })
      service.onExit(code => {
        if (code !== 0 && !killed) log(`Search indexing stopped ${code}; direct search remains available`)
      })
    },

    kill(): void {
      killed = true
      for (const service of running) service.kill()
    },
  }
}
