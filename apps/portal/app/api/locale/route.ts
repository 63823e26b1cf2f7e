import { countryCode, type LocaleReply } from '@marlox/product-shell/language'

export const dynamic = 'force-dynamic'

/** Tells the visitor's country, as the hosting front end names it. */
export function GET(request: Request): Response {
  const reply: LocaleReply = {
    country: countryCode(request.headers.get('cf-ipcountry') ?? request.headers.get('x-vercel-ip-country')),
  }
  return Response.json(reply, { headers: { 'cache-control': 'private, no-store' } })
}
