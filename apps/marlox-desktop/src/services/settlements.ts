import { pathToFileURL } from 'node:url'
import type { SettlementSource } from '@marlox/climate-selector/reference-types'

/** What the settlement database module offers. */
interface RepositoryModule {
  SettlementRepository: new (path: string, options: { searchIndex?: string }) => SettlementSource
  safeRevision(value: unknown): boolean
}

/** Opens the settlement databases, the current one first, and answers the pages' questions from them. */
export async function openSettlements(module: string, databases: string[], searchIndex: string) {
  const { SettlementRepository, safeRevision }: RepositoryModule = await import(pathToFileURL(module).href)
  const [path, ...earlier] = databases
  const repo = new SettlementRepository(path!, { searchIndex })
  const repositories = [repo]
  for (const path of earlier) {
    try {
      repositories.push(new SettlementRepository(path, {}))
    } catch (error) {
      console.error('Previous reference unavailable:', (error as Error).message)
    }
  }

  return {
    /** The value of a route, or nothing when there is none. */
    answer(route: string, parameters: URLSearchParams): unknown {
      const parameter = (name: string) => parameters.get(name) || undefined
      const version = parameter('version')
      const revision = parameter('revision')
      for (const name of [version, revision]) {
        if (name && !safeRevision(name)) throw new Error('Invalid revision')
      }
      if (route === 'health') return health(repo)
      const named = version ?? revision
      const database = named
        ? repositories.find(({ reference, climate }) => [reference.version, climate.version].includes(named))
        : repo
      switch (route) {
        case 'manifest':
          return database?.reference
        case 'climate/manifest':
          return database?.climate
        case 'search':
          return database?.search(parameters.get('q') ?? '', JSON.parse(parameters.get('recent') ?? '[]'))
        case 'record':
          return database?.row('records', version, Number(parameter('code')))
        case 'profile':
          return database?.row('profiles', version, Number(parameter('code')))
        case 'normative':
          return database?.normative(parameter('id'), revision)
      }
    },

    /** Has the names of all settlements read, as the first search for what is common does. */
    prepareSearch() {
      try {
        repo.search('область', [])
      } catch {
        // The user's own search tells of it.
      }
    },

    close() {
      for (const repository of repositories) repository.close()
    },
  }
}

function health(database: SettlementSource) {
  database.attachSearchIndex()
  const separate = database.schema >= 4
  return {
    ready: true,
    referenceVersion: database.reference.version,
    climateVersion: database.climate.version,
    searchIndex: !separate ? 'embedded' : database.indexAttached ? 'ready' : 'building',
  }
}
