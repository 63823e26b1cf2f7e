import * as workspaces from '../../testing/workspaces.ts'
import * as saved from '../saved-calculations.ts'
import * as older from './older-database.ts'
import * as workshop from './workshop.ts'

const modules = { ...workspaces, ...saved, ...older, ...workshop }

declare global {
  /** What a test may call inside the page. */
  var storeTools: typeof modules
}

globalThis.storeTools = modules
