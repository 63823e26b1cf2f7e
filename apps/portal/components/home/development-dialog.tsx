'use client'

import type { Language } from '@marlox/product-shell/language'
import { ModalDialog } from '@marlox/ui'
import { BrandGlyph } from '../site/brand.tsx'

/**
 * The Record over Language makes a missing translation a type error. `action` is not shown in the
 * dialog: it is the accessible name of the button on the home page that opens it. The browser test
 * finds that button, the dialog and the closing button by their Russian texts, so rewording those
 * means changing the test too.
 */
export const DEVELOPMENT_DIALOG_TEXTS: Record<
  Language,
  Record<'action' | 'title' | 'description' | 'close', string>
> = {
  ru: {
    action: 'Marlox: система в разработке',
    title: 'Система в разработке',
    description: 'Онлайн-система проектирования Marlox готовится к запуску.',
    close: 'Понятно',
  },
  en: {
    action: 'View Marlox launch status',
    title: 'System in development',
    description: 'The Marlox online design system is being prepared for launch.',
    close: 'Got it',
  },
  de: {
    action: 'Marlox-Startstatus anzeigen',
    title: 'System in Entwicklung',
    description: 'Das Online-Planungssystem Marlox wird für den Start vorbereitet.',
    close: 'Verstanden',
  },
  es: {
    action: 'Ver el estado de lanzamiento de Marlox',
    title: 'Sistema en desarrollo',
    description: 'El sistema de diseño en línea Marlox se está preparando para su lanzamiento.',
    close: 'Entendido',
  },
  fr: {
    action: 'Voir l’état de lancement de Marlox',
    title: 'Système en développement',
    description: 'Le système de conception en ligne Marlox est en cours de préparation pour son lancement.',
    close: 'Compris',
  },
}

/** Escape, a click outside and its button close it. */
export function DevelopmentDialog({ language, onClose }: { language: Language; onClose: () => void }) {
  // There is no open or closed state in here. The dialog is shown for as long as the caller
  // renders it, so onClose has to make the caller stop rendering it.
  const texts = DEVELOPMENT_DIALOG_TEXTS[language]
  // The title is given twice: to ModalDialog and as the visible heading.
  return (
    <ModalDialog title={texts.title} bare className="qvr-development-dialog" onClose={onClose}>
      <BrandGlyph size={30} />
      <h2>{texts.title}</h2>
      <p>{texts.description}</p>
      <button
        type="button"
        // biome-ignore lint/a11y/noAutofocus: a dialog begins at its button
        autoFocus
        className="qvr-button qvr-button-accent"
        onClick={onClose}
      >
        {texts.close}
      </button>
    </ModalDialog>
  )
}
