import { isDesktopPage } from './desktop-page.ts'

/** What the user lets the program use the internet for. */
export interface AccessSettings {
  readonly ai: boolean
  readonly updatesStatistics: boolean
}

export interface UpdateState {
  status: 'idle' | 'unavailable' | 'checking' | 'current' | 'downloading' | 'ready' | 'error'
  /** A sentence for the user. */
  message: string
  version?: string
}

/** What the program offers the pages of its window, and nothing else of the machine. */
export interface DesktopBridge {
  access(): Promise<AccessSettings>
  setAccess(value: AccessSettings): Promise<AccessSettings>
  updates(): Promise<UpdateState>
  installUpdate(): Promise<boolean>
  /** Each subscription hands back the function that ends it. */
  onAccess(callback: (value: AccessSettings) => void): () => void
  onUpdate(callback: (value: UpdateState) => void): () => void
}

declare global {
  /** Stands in the top-level page of the program's window only. */
  var marloxDesktop: DesktopBridge | undefined
}

/** The program's bridge, or nothing on the web site. */
export function desktopBridge(): DesktopBridge | undefined {
  return isDesktopPage() ? globalThis.marloxDesktop : undefined
}
