export type { CloudBindings } from './bindings.ts'
export {
  answerDelete,
  answerList,
  answerLoad,
  answerPatch,
  answerSave,
  answerSaveUnderId,
} from './routes/project-routes.ts'
export type { CloudRoute } from './routes/signed-in-route.ts'
export { answerUnderlayDownload, answerUnderlayUpload } from './routes/underlay-routes.ts'
export { type CloudUser, SESSION_COOKIE, sessionUser } from './session.ts'
export { answerUsageEvent, answerUsageTotals } from './usage/usage-routes.ts'
