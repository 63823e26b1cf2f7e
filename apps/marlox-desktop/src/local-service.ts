// The process of the local data service. The lockdown comes first, before anything else can run.
import './services/node-network.ts'
import { startLocalService } from './services/local-server.ts'
import { endWithFailure, onHostMessage, postToHost } from './services/service-host.ts'

const [site, databases, searchIndex] = process.argv.slice(2) as [string, string, string]
const token = process.env.MARLOX_LOCAL_TOKEN!
delete process.env.MARLOX_LOCAL_TOKEN

try {
  const service = await startLocalService(site, JSON.parse(databases), token, searchIndex)
  onHostMessage(message => {
    if (message !== 'stop') return
    service.close()
    process.exit(0)
  })
  await postToHost({ port: service.port })
} catch (error) {
  endWithFailure(error)
}
