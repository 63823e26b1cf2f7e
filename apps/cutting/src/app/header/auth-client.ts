const SIGN_IN_BASE: string = (import.meta.env.VITE_SIGN_IN_BASE || '/auth').replace(/\/$/, '')

export interface AuthState {
  /** `anonymous`, `authenticated` or `unavailable`; any other counts as the first. */
  status: string
  email?: string
}

export interface SignInController {
  subscribe(listener: (state: AuthState) => void): () => void
  open(): void
  logout(): unknown
}

interface AuthClient {
  create(options: { baseUrl: string; clientId: string; language: () => string }): SignInController
}

declare global {
  /** Defined by the web site's sign-in script, which is no part of the program. */
  var QuenvarAuth: AuthClient | undefined
}

/** A script that has already loaded or failed gives no more events. */
const SCRIPT_TIMEOUT_MS = 15_000

function addScript(): HTMLScriptElement {
  const script = Object.assign(document.createElement('script'), {
    async: true,
    src: `${SIGN_IN_BASE}/client.js`,
  })
  script.dataset.quenvarAuthClient = 'true'
  return document.head.appendChild(script)
}

async function loadAuthClient(): Promise<AuthClient> {
  if (!globalThis.QuenvarAuth) {
    const present = document.querySelector('script[data-quenvar-auth-client]')
    const script = present ?? addScript()
    await new Promise((resolve, reject) => {
      script.addEventListener('load', resolve, { once: true })
      script.addEventListener('error', () => reject(new Error('Client could not load')), { once: true })
      if (present) setTimeout(resolve, SCRIPT_TIMEOUT_MS)
    })
  }
  if (!globalThis.QuenvarAuth) throw new Error('Client was not available')
  return globalThis.QuenvarAuth
}

export async function createSignInController(language: () => string): Promise<SignInController> {
  return (await loadAuthClient()).create({ baseUrl: SIGN_IN_BASE, clientId: 'cutting', language })
}
