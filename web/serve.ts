// Serves the built web site until it is interrupted. Its database and bucket are kept for the next run.
import { join } from 'node:path'
import { projectRoot } from '../tools/project.ts'
import { startWebHost } from './host.ts'

const port = Number(process.env.PORT || 5246)

const { origin } = await startWebHost({
  dataFolder: process.env.MARLOX_WEB_DATA || join(projectRoot, '.local/web'),
  port,
  signInKey: process.env.SIGN_IN_KEY,
}).catch(error => {
  if (error.code !== 'ERR_ADDRESS_IN_USE') throw error
  console.error(`Port ${port} is in use: name another one in PORT`)
  process.exit(1)
})
console.log(`The web site is at ${origin}`)
if (!process.env.SIGN_IN_KEY) console.log('Without SIGN_IN_KEY nobody is signed in')
