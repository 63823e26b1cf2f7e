import { CloudProjectError } from '../cloud-project-error.ts'
import { jsonAnswer } from '../http/json-answer.ts'
import { bodyWithin, parseJson } from '../http/request-body.ts'
import { MAX_PROJECT_JSON_BYTES, projectTooLarge } from '../projects/document.ts'
import { loadCloudProject } from '../projects/load.ts'
import { cloudPatchRequest, patchCloudProject } from '../projects/patch.ts'
import { listCloudProjects } from '../projects/project-rows.ts'
import { saveCloudProject } from '../projects/save.ts'
import { requireCloudLibrary } from '../users.ts'
import { type CloudCall, signedInRoute } from './signed-in-route.ts'

interface ProjectPath {
  projectId: string
}

/** As the client claims it to be: the library checks the document. */
interface CloudSaveRequest {
  project: { id: unknown }
  baseVersion?: unknown
}

const FAILURE = 'Внутренняя ошибка облачной библиотеки.'

/** The document's own limit is tested on its JSON as stored; the body has room for what a client puts round it. */
const MAX_BODY_BYTES = MAX_PROJECT_JSON_BYTES + 1024 * 1024

export const answerList = signedInRoute(FAILURE, async ({ request, user, bindings }) => {
  const includeTrashed = queryValue(request, 'trash') === '1'
  return jsonAnswer({ projects: await listCloudProjects(bindings, user, includeTrashed) })
})

export const answerSave = signedInRoute(FAILURE, async call => {
  const { project, baseVersion } = (await jsonBody(call)) as CloudSaveRequest
  return jsonAnswer(await saveCloudProject(call.bindings, call.user, project, baseVersion), 201)
})

export const answerLoad = signedInRoute<ProjectPath>(FAILURE, async ({ request, user, bindings, path }) => {
  const version = queryValue(request, 'version')
  return jsonAnswer(
    await loadCloudProject(bindings, user, path.projectId, version ? Number(version) : undefined),
  )
})

export const answerSaveUnderId = signedInRoute<ProjectPath>(FAILURE, async call => {
  const { project, baseVersion } = (await jsonBody(call)) as CloudSaveRequest
  if (project.id !== call.path.projectId)
    throw new CloudProjectError(422, 'Идентификатор проекта не совпадает.')
  return jsonAnswer(await saveCloudProject(call.bindings, call.user, project, baseVersion))
})

export const answerPatch = signedInRoute<ProjectPath>(FAILURE, async call => {
  const patch = cloudPatchRequest.parse(await jsonBody(call))
  return jsonAnswer(await patchCloudProject(call.bindings, call.user, call.path.projectId, patch))
})

export const answerDelete = signedInRoute<ProjectPath>(FAILURE, async ({ user, bindings, path }) =>
  jsonAnswer(await patchCloudProject(bindings, user, path.projectId, { deleted: true })),
)

function queryValue(request: Request, name: string): string | null {
  return new URL(request.url).searchParams.get(name)
}

async function jsonBody({ request, user, bindings }: CloudCall<unknown>): Promise<unknown> {
  const pieces = await bodyWithin(request, MAX_BODY_BYTES)
  if (pieces) return parseJson(pieces)
  // A smaller project would not help a user who lacks the right.
  await requireCloudLibrary(bindings, user)
  throw projectTooLarge()
}
