import type { CloudBindings } from '../bindings.ts'
import { CloudProjectError } from '../cloud-project-error.ts'
import { isCrossSite } from '../http/cross-site.ts'
import { errorAnswer } from '../http/json-answer.ts'
import { drainBody } from '../http/request-body.ts'
import type { CloudUser } from '../session.ts'

export interface CloudCall<Path, User = CloudUser> {
  request: Request
  user: User
  bindings: CloudBindings
  /** The ids in the request's path, decoded. */
  path: Path
}

export type CloudRoute<Path> = (call: CloudCall<Path, CloudUser | undefined>) => Promise<Response>

/** What all routes of the library share. `failureText` stands for every failure that is not meant for the user. */
export function signedInRoute<Path>(
  failureText: string,
  answer: (call: CloudCall<Path>) => Promise<Response>,
): CloudRoute<Path> {
  return async ({ user, ...call }) => {
    const { request } = call
    try {
      if (!user) return errorAnswer(401, 'Требуется вход.')
      // The browser adds the session's cookie whichever page asks.
      const writes = request.method !== 'GET' && request.method !== 'HEAD'
      if (writes && isCrossSite(request)) return errorAnswer(403, 'Запрос с другого сайта отклонён.')
      return await answer({ ...call, user })
    } catch (error) {
      if (error instanceof CloudProjectError) return errorAnswer(error.status, error.message)
      console.error(error)
      return errorAnswer(500, failureText)
    } finally {
      await drainBody(request)
    }
  }
}
