import { env } from 'cloudflare:workers'
import { answerUsageEvent, answerUsageTotals } from '@marlox/cloud-library'

export const dynamic = 'force-dynamic'

export const GET = () => answerUsageTotals(env)
export const POST = (request: Request) => answerUsageEvent(request, env)
