import type { AccessSettings, DesktopBridge, UpdateState } from '@marlox/product-shell/desktop-bridge'

export interface HostChannels {
  request(channel: string, value?: unknown): Promise<unknown>
  subscribe(channel: string, f: (value: unknown) => void): () => void
}

/** The global `marloxDesktop` of a page. The function must stand alone: its source text is sent to pages. */
export function pageBridge({ request, subscribe }: HostChannels): DesktopBridge {
  return {
    access: () => request('desktop:access') as Promise<AccessSettings>,
    setAccess: value => request('desktop:set-access', value) as Promise<AccessSettings>,
    updates: () => request('desktop:updates') as Promise<UpdateState>,
    installUpdate: () => request('desktop:install') as Promise<boolean>,
    onAccess: callback => subscribe('desktop:access-change', value => callback(value as AccessSettings)),
    onUpdate: callback => subscribe('desktop:update-change', value => callback(value as UpdateState)),
  }
}
