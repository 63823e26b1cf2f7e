/*
 * Shows the sign-in state and passes presses to a controller that a separately loaded script
 * supplies. The effect loads it after mounting and subscribes to its states; each state delivered
 * picks between the account's menu and the sign-in button. In the desktop window the effect stops
 * at once and the button stays disabled.
 */
import { isDesktopPage } from '@marlox/product-shell/desktop-page'
import type { Language } from '@marlox/product-shell/language'
import { Button } from '@marlox/ui'
import { useEffect, useRef, useState } from 'react'
import { currentLanguage } from '../../language/current-language.ts'
import { type AuthState, createSignInController, type SignInController } from './auth-client.ts'
import styles from './header.module.css'

const SIGN_IN_TEXTS: Record<Language, { signIn: string; signOut: string; unavailable: string }> = {
  ru: { signIn: 'Войти', signOut: 'Выйти', unavailable: 'Вход недоступен' },
  en: { signIn: 'Sign in', signOut: 'Sign out', unavailable: 'Sign-in unavailable' },
  de: { signIn: 'Anmelden', signOut: 'Abmelden', unavailable: 'Anmeldung nicht verfügbar' },
  fr: { signIn: 'Se connecter', signOut: 'Se déconnecter', unavailable: 'Connexion indisponible' },
  es: { signIn: 'Iniciar sesión', signOut: 'Cerrar sesión', unavailable: 'Acceso no disponible' },
}

/** The web site's optional sign-in. The program's window never asks for it. */
export function AccountButton() {
  const [{ status, email }, setState] = useState<AuthState>({
    status: isDesktopPage() ? 'unavailable' : 'anonymous',
  })
  const controller = useRef<SignInController>(undefined)

  useEffect(() => {
    if (isDesktopPage()) return
    // Loading may outlast the component. After unmounting, this flag stops late states and keeps a
    // late controller from being subscribed to, since the cleanup has already run and could not
    // unsubscribe it.
    let shown = true
    let unsubscribe: (() => void) | undefined
    const deliver = (state: AuthState) => shown && setState(state)
    createSignInController(currentLanguage)
      .then(created => {
        if (!shown) return
        controller.current = created
        unsubscribe = created.subscribe(deliver)
      })
      .catch(() => deliver({ status: 'unavailable' }))
    return () => {
      shown = false
      unsubscribe?.()
    }
  }, [])

  // Not a hook: the text changes with the language because the header renders again and this
  // component with it.
  const texts = SIGN_IN_TEXTS[currentLanguage()]
  // An authenticated state without an email falls through to the sign-in button.
  if (status === 'authenticated' && email) {
    return (
      <details className={`cutting-account ${styles.account}`}>
        <summary title={email}>{email}</summary>
        <Button onClick={() => controller.current?.logout()}>{texts.signOut}</Button>
      </details>
    )
  }
  // Other statuses leave the button enabled, even while the controller is loading; `?.` makes a
  // press do nothing until then.
  const unavailable = status === 'unavailable'
  return (
    <Button
      variant="link"
      className={`link-button muted cutting-auth ${styles.signIn}`}
      disabled={unavailable}
      title={unavailable ? texts.unavailable : undefined}
      onClick={() => controller.current?.open()}
    >
      {texts.signIn}
    </Button>
  )
}
