import { isDesktopPage } from '@marlox/product-shell/desktop-page'

/** What the program may use the internet for. */
export interface AccessSettings {
  ai: boolean
  updatesStatistics: boolean
}

export interface UpdateState {
  status: 'idle' | 'unavailable' | 'checking' | 'current' | 'downloading' | 'ready' | 'error'
  message: string
  version?: string
}

/** What the program offers the pages of its window. */
export interface DesktopBridge {
  access(): Promise<AccessSettings>
  setAccess(value: AccessSettings): Promise<AccessSettings>
  updates(): Promise<UpdateState>
  installUpdate(): Promise<boolean>
  onAccess(callback: (settings: AccessSettings) => void): () => void
  onUpdate(callback: (state: UpdateState) => void): () => void
}

/** The program's bridge, or nothing on the web site. */
export function desktopBridge(): DesktopBridge | undefined {
  return isDesktopPage() ? (globalThis as { marloxDesktop?: DesktopBridge }).marloxDesktop : undefined
}
