import { existsSync, globSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { convertV4MiniflareOptions, Miniflare } from 'miniflare'
import { unstable_getMiniflareWorkerOptions, unstable_splitSqlQuery } from 'wrangler'
import { projectRoot } from '../tools/project.ts'
import { startSettlementApi } from '../tools/settlement-api.ts'

const workerFolder = join(projectRoot, 'dist/web/server')
const settlementDatabase = join(projectRoot, 'dist/app/site/database/settlements.sqlite')
const migrationsFolder = join(projectRoot, 'packages/cloud-library/migrations')

interface HostSettings {
  /** Holds the database, the bucket and the settlements' search index from run to run. */
  dataFolder: string
  port?: number
  signInKey?: string
  /** Takes what the worker logs, in place of the console. */
  onLog?: (line: string) => void
}

export interface WebHost {
  origin: string
  database: Awaited<ReturnType<Miniflare['getD1Database']>>
  bucket: Awaited<ReturnType<Miniflare['getR2Bucket']>>
  close(): Promise<void>
}

/** Runs the built site in the serverless runtime, with its database, its bucket and the settlement API. */
export async function startWebHost({
  dataFolder,
  port = 0,
  signInKey = '',
  onLog,
}: HostSettings): Promise<WebHost> {
  const configuration = join(workerFolder, 'wrangler.json')
  if (!existsSync(configuration)) throw new Error('The web site is not built, run `npm run web build`')
  const { workerOptions, main } = unstable_getMiniflareWorkerOptions(configuration)
  const { modulesRules: _rules, ...bindings } = workerOptions
  // The runtime starts the first of them.
  const modules = new Set([
    main!,
    ...globSync('**/*.js', { cwd: workerFolder }).map(file => join(workerFolder, file)),
  ])
  const settlements = await startSettlementApi(settlementDatabase, join(dataFolder, 'settlement-search'))
  const runtime = new Miniflare(
    convertV4MiniflareOptions({
      ...bindings,
      modulesRoot: workerFolder,
      modules: [...modules].map(path => ({ type: 'ESModule', path })),
      bindings: { SIGN_IN_KEY: signInKey, SETTLEMENT_API: settlements.origin },
      // Never another interface: this host lets a client name the request's address in a header.
      host: '127.0.0.1',
      port,
      handleStructuredLogs: onLog && (({ message }) => onLog(message)),
      resourcePersistencePath: dataFolder,
      // It would ask its maker where this machine stands.
      cf: false,
    }),
  )
  const { origin } = await runtime.ready
  const database = await runtime.getD1Database('DB')
  await applyMigrations(database)
  return {
    origin,
    database,
    bucket: await runtime.getR2Bucket('FILES'),
    async close() {
      await runtime.dispose()
      await settlements.stop()
    },
  }
}

/** Each file once and whole, in the order of their names. */
async function applyMigrations(database: WebHost['database']): Promise<void> {
  await database.prepare('CREATE TABLE IF NOT EXISTS d1_migrations (name TEXT PRIMARY KEY)').run()
  for (const name of readdirSync(migrationsFolder).sort()) {
    if (await database.prepare('SELECT 1 FROM d1_migrations WHERE name = ?').bind(name).first()) continue
    const statements = unstable_splitSqlQuery(readFileSync(join(migrationsFolder, name), 'utf8'))
    await database.batch([
      ...statements.map(sql => database.prepare(sql)),
      database.prepare('INSERT INTO d1_migrations (name) VALUES (?)').bind(name),
    ])
  }
}
