'use client'

import { isDesktopPage } from '@marlox/product-shell/desktop-page'
import {
  applySiteLanguage,
  browserLanguage,
  isSupportedLanguage,
  type Language,
  type LocaleReply,
  languageForCountry,
  resolveLanguage,
  storedLanguage,
  urlWithLanguage,
} from '@marlox/product-shell/language'
import { useEffect } from 'react'

/** Applies the visitor's language and lets the links of the page carry it. Draws nothing. */
export function LanguagePreference(): null {
  useEffect(() => {
    const mounted = new AbortController()
    if (hasChosenLanguage()) applyResolvedLanguage()
    else void applyVisitorLanguage(mounted.signal)
    document.addEventListener('click', carryLanguage, { capture: true, signal: mounted.signal })
    return () => mounted.abort()
  }, [])
  return null
}

function hasChosenLanguage(): boolean {
  return (
    isSupportedLanguage(new URLSearchParams(location.search).get('lang')) ||
    isSupportedLanguage(storedLanguage())
  )
}

/** The program speaks Russian until its user chooses otherwise, whatever the language of the machine. */
function preferredLanguages(): readonly string[] {
  return isDesktopPage() ? [] : navigator.languages
}

function applyResolvedLanguage(): Language {
  const language = resolveLanguage(location.search, storedLanguage(), preferredLanguages())
  applySiteLanguage(language)
  return language
}

/** Takes the language of a first visit from the visitor's country, unless one is chosen meanwhile. */
async function applyVisitorLanguage(signal: AbortSignal): Promise<void> {
  try {
    const response = await fetch('/api/locale', { cache: 'no-store', signal })
    const reply: LocaleReply = response.ok ? await response.json() : { country: null }
    if (signal.aborted) return
    if (hasChosenLanguage()) {
      applyResolvedLanguage()
      return
    }
    const language = languageForCountry(reply.country) ?? browserLanguage(preferredLanguages()) ?? 'ru'
    history.replaceState(history.state, '', urlWithLanguage(location.href, language))
    applySiteLanguage(language)
  } catch {
    if (!signal.aborted) applyResolvedLanguage()
  }
}

/** Writes the language into a clicked link of the web site before the link is followed. */
function carryLanguage(event: MouseEvent): void {
  const link = event.target instanceof Element ? event.target.closest('a[href]') : null
  if (!(link instanceof HTMLAnchorElement) || link.hasAttribute('download')) return
  if (link.getAttribute('href')?.startsWith('#') || isDesktopPage()) return
  if (!/^https?:$/.test(link.protocol) || link.origin !== location.origin) return

  const own = new URL(link.href).searchParams.get('lang')
  const language = isSupportedLanguage(own) ? own : applyResolvedLanguage()
  link.href = urlWithLanguage(link.href, language)
  if (!(event.ctrlKey || event.metaKey || event.shiftKey || event.altKey)) applySiteLanguage(language)
}
