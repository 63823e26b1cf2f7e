import { ClimateSearchClient, type ClimateSearchReply } from '@marlox/climate-selector'

/** Offers the settlements before the stations that are bound to none. */
export class ReferenceSearchClient extends ClimateSearchClient {
  override async request(query: string, recent: string[]): Promise<ClimateSearchReply> {
    const reply = await super.request(query, recent)
    const [settlements, stations] = [true, false].map(hasCode =>
      reply.options.filter(({ code }) => Boolean(code) === hasCode),
    )
    return { ...reply, options: [...settlements!, ...stations!] }
  }
}
