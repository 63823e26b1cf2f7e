import { env } from 'cloudflare:workers'

export const dynamic = 'force-dynamic'

/** Passes the question on to the settlement API: its address alone, and none of the visitor's cookies. */
export async function GET(request: Request): Promise<Response> {
  const { pathname, search } = new URL(request.url)
  try {
    const address = new URL(env.SETTLEMENT_API ?? '')
    return await fetch(Object.assign(address, { pathname, search }))
  } catch (error) {
    console.error('The settlement API that SETTLEMENT_API names does not answer:', error)
    return new Response(null, { status: 503, headers: { 'cache-control': 'no-store' } })
  }
}
