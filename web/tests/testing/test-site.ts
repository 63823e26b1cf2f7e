import { randomUUID } from 'node:crypto'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { exportSPKI, generateKeyPair, type JWTPayload, SignJWT } from 'jose'
import { afterAll, beforeEach } from 'vitest'
import { startWebHost, type WebHost } from '../../host.ts'

/** The tests play the site's sign-in. */
const signIn = await generateKeyPair('EdDSA')
export const signInKey = await exportSPKI(signIn.publicKey)

export function sessionClaims(userId: string): JWTPayload {
  return { sub: userId, email: `${userId}@example.org`, aud: 'marlox-web', exp: Date.now() / 1000 + 3600 }
}

export function signedToken(claims: JWTPayload, key = signIn.privateKey): Promise<string> {
  return new SignJWT(claims).setProtectedHeader({ alg: 'EdDSA' }).sign(key)
}

/** A host with an empty database and bucket, for the tests of one file. */
export async function startTestSite(): Promise<WebHost> {
  const dataFolder = mkdtempSync(join(tmpdir(), 'marlox-web-'))
  // Many tests make the worker fail on purpose: its log is shown only for a test that fails itself.
  const log: string[] = []
  const site = await startWebHost({ dataFolder, signInKey, onLog: line => log.push(line) })
  beforeEach(({ onTestFailed }) => {
    log.length = 0
    onTestFailed(() => console.error(log.join('\n')))
  })
  afterAll(async () => {
    await site.close()
    rmSync(dataFolder, { recursive: true })
  })
  return site
}

export interface Answer {
  status: number
  // biome-ignore lint/suspicious/noExplicitAny: its shape is what the tests look at.
  body: any
}

export const refusal = (status: number, error: string): Answer => ({ status, body: { error } })

export async function answerOf(pending: Promise<Response>): Promise<Answer> {
  const response = await pending
  return { status: response.status, body: await response.json() }
}

/** A body whose length is not told beforehand. */
export function chunked(content: BlobPart): RequestInit {
  return { body: new Blob([content]).stream(), duplex: 'half' } as RequestInit
}

export function project(changes: object = {}) {
  return {
    schemaVersion: '1.0',
    id: randomUUID() as string,
    name: 'Офис',
    nodes: [],
    segments: [],
    ...changes,
  }
}

/** A client of the cloud library; paths begin after `/api/projects`. */
export function libraryClient(origin: string, token?: string) {
  const send = (method: string, path: string, init: RequestInit = {}) =>
    fetch(`${origin}/api/projects${path}`, {
      ...init,
      method,
      headers: { ...(token && { cookie: `__Host-session=${token}` }), ...init.headers },
    })
  /** A text goes as it is, anything else as JSON. */
  const ask = (method: string, path = '', body?: unknown) =>
    answerOf(send(method, path, { body: typeof body === 'string' ? body : JSON.stringify(body) }))
  const save = (project: unknown, baseVersion?: unknown) => ask('POST', '', { project, baseVersion })
  return { send, ask, save }
}

/** A new user of the library with an active right. */
export async function member(site: WebHost, id: string = randomUUID()) {
  const token = await signedToken(sessionClaims(id))
  const client = libraryClient(site.origin, token)
  await client.ask('GET')
  await site.database
    .prepare(
      `INSERT INTO entitlements (user_id, status, cloud_library, updated_at) VALUES (?, 'active', 1, 0)`,
    )
    .bind(id)
    .run()
  const changeRight = (assignment: string) =>
    site.database.prepare(`UPDATE entitlements SET ${assignment} WHERE user_id = ?`).bind(id).run()
  const objectKeys = async (): Promise<string[]> =>
    (await site.bucket.list({ prefix: `${id}/` })).objects.map(({ key }) => key.slice(id.length + 1))
  return { ...client, id, token, changeRight, objectKeys }
}

export const NO_RIGHT = refusal(
  403,
  'Облачная библиотека доступна только участникам закрытой беты с активным правом.',
)
export const NO_PROJECT = refusal(404, 'Проект не найден.')
export const NO_VERSION = refusal(404, 'Версия проекта не найдена.')
export const INTERNAL_ERROR = refusal(500, 'Внутренняя ошибка облачной библиотеки.')

export const conflictWith = (version: number): Answer =>
  refusal(409, `В облаке уже существует версия ${version}. Перезагрузите проект перед сохранением.`)
