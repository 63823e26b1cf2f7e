import type { AccessSettings } from './core.ts'

export interface UpdateState {
  status: 'idle' | 'unavailable' | 'checking' | 'current' | 'downloading' | 'ready' | 'error'
  message: string
  version?: string
}

/** What a page may ask of the host. */
export interface MarloxDesktop {
  access(): Promise<AccessSettings>
  setAccess(value: AccessSettings): Promise<AccessSettings>
  updates(): Promise<UpdateState>
  installUpdate(): Promise<boolean>
  /** Each subscription hands back the function that ends it. */
  onAccess(callback: (value: AccessSettings) => void): () => void
  onUpdate(callback: (value: UpdateState) => void): () => void
}

export interface HostChannels {
  request(channel: string, value?: unknown): Promise<unknown>
  subscribe(channel: string, f: (value: unknown) => void): () => void
}

/** The global `marloxDesktop` of a page. The function must stand alone: its source text is sent to pages. */
export function pageBridge({ request, subscribe }: HostChannels): MarloxDesktop {
  return {
    access: () => request('desktop:access') as Promise<AccessSettings>,
    setAccess: value => request('desktop:set-access', value) as Promise<AccessSettings>,
    updates: () => request('desktop:updates') as Promise<UpdateState>,
    installUpdate: () => request('desktop:install') as Promise<boolean>,
    onAccess: callback => subscribe('desktop:access-change', value => callback(value as AccessSettings)),
    onUpdate: callback => subscribe('desktop:update-change', value => callback(value as UpdateState)),
  }
}
