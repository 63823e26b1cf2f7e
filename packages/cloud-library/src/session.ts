import { importSPKI, jwtVerify } from 'jose'
import * as z from 'zod/mini'

export interface CloudUser {
  userId: string
  email: string
  displayName?: string
}

/** Browsers take a cookie with this prefix only from the site's own host, and only over a secure connection. */
export const SESSION_COOKIE = '__Host-session'

const ALGORITHM = 'EdDSA'
const AUDIENCE = 'marlox-web'

const filledText = z.string().check(z.minLength(1))
const sessionClaims = z.object({
  sub: filledText,
  email: filledText,
  exp: z.number(),
  name: z.nullish(z.string()),
})

/** The user for whom the site's sign-in signed the token. Without the sign-in's public key (PEM) there is none. */
export async function sessionUser(token?: string, publicKey?: string): Promise<CloudUser | undefined> {
  if (!token || !publicKey) return undefined
  const key = await importSPKI(publicKey.trim(), ALGORITHM).catch(() => undefined)
  if (!key) {
    console.error('Nobody can be signed in: SIGN_IN_KEY is no Ed25519 public key in PEM form')
    return undefined
  }
  try {
    const { payload } = await jwtVerify(token, key, { algorithms: [ALGORITHM], audience: AUDIENCE })
    const { sub, email, name } = sessionClaims.parse(payload)
    return { userId: sub, email, displayName: name ?? undefined }
  } catch {
    return undefined
  }
}
