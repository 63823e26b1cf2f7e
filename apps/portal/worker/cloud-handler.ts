import { env } from 'cloudflare:workers'
import { type CloudRoute, type CloudUser, SESSION_COOKIE, sessionUser } from '@marlox/cloud-library'
import { cookies } from 'next/headers'

async function currentCloudUser(): Promise<CloudUser | undefined> {
  return sessionUser((await cookies()).get(SESSION_COOKIE)?.value, env.SIGN_IN_KEY)
}

/** A route of the cloud library as a route handler of the portal. */
export function cloudHandler<Path>(route: CloudRoute<Path>) {
  return async (request: Request, { params }: { params: Promise<Path> }): Promise<Response> =>
    route({ request, user: await currentCloudUser(), bindings: env, path: await params })
}
