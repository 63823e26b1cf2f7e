/*
 * Maps a URL to a value and the caching rule that goes with it, without touching HTTP itself.
 * Versions are checked before the path is looked at, then the route asks the repository. Nothing
 * found and no such route both come back as undefined, which the server turns into 404; bad input
 * is thrown as InputError and becomes 400.
 */
import { InputError } from '../input-error.ts'
import { type SettlementRepository, safeRevision } from '../repository.ts'

export type IndexStatus = 'embedded' | 'building' | 'ready' | 'paused' | 'unavailable'

interface SettlementHealth {
  ready: true
  schema: number
  referenceVersion: string
  climateVersion: string
  searchIndex: IndexStatus
}

interface RouteAnswer {
  value: unknown
  cacheControl: string
}

const PREFIX = '/api/settlements/'
/**
 * A cache may keep the answer but has to ask again before using it.
 */
const CHANGING = 'no-cache'
const IMMUTABLE = 'public, max-age=31536000, immutable'

/** Answers a route of the settlement API; nothing for one that does not exist or holds nothing. */
export function answerRoute(
  repository: SettlementRepository,
  indexStatus: IndexStatus,
  { pathname, searchParams }: URL,
): RouteAnswer | undefined {
  // An empty parameter counts as a missing one.
  const parameter = (name: string) => searchParams.get(name) || undefined
  const version = parameter('version')
  const revision = parameter('revision')
  for (const name of [revision, version]) {
    if (name !== undefined && !safeRevision(name)) throw new InputError('Invalid version')
  }
  if (!pathname.startsWith(PREFIX)) return undefined
  // A missing code becomes NaN and is passed on, so refusing it is left to the repository.
  const code = Number(parameter('code'))
  const answer = (value: unknown, cacheControl: string) =>
    value === undefined ? undefined : { value, cacheControl }
  switch (pathname.slice(PREFIX.length)) {
    case 'health':
      return answer(health(repository, indexStatus), CHANGING)
    case 'manifest': {
      // Only the current manifest exists: another revision gives nothing, and even a matching one
      // stays revalidated.
      const current = revision === undefined || revision === repository.reference.version
      return answer(current ? repository.reference : undefined, CHANGING)
    }
    case 'climate/manifest':
      return answer(repository.climate, CHANGING)
    case 'record':
      return answer(repository.row('records', version, code), IMMUTABLE)
    case 'profile':
      return answer(repository.row('profiles', version, code), IMMUTABLE)
    case 'normative':
      // The same id can mean another profile in the next release, so only an answer tied to a
      // revision may be kept for good.
      return answer(repository.normative(parameter('id'), revision), revision ? IMMUTABLE : CHANGING)
    case 'search':
      // The list is read directly, not through the helper: an empty text must fail as JSON, while
      // a missing one means no recent settlements.
      return answer(repository.search(parameter('q') ?? '', recentIds(searchParams.get('recent'))), CHANGING)
  }
  return undefined
}

function health(repository: SettlementRepository, indexStatus: IndexStatus): SettlementHealth {
  // Each health request tries to attach the index, so one finished by the worker comes into use
  // without a restart. An attached index outweighs the status last reported.
  repository.attachSearchIndex()
  return {
    ready: true,
    schema: repository.schema,
    referenceVersion: repository.reference.version,
    climateVersion: repository.climate.version,
    searchIndex: repository.indexAttached ? 'ready' : indexStatus,
  }
}

function recentIds(text: string | null): string[] {
  try {
    // Only the syntax is checked here. The text null parses well, so the shape of the list is for
    // the search to judge.
    return JSON.parse(text ?? '[]')
  } catch {
    throw new InputError('Invalid query')
  }
}
