'use client'

import type { Language } from '@marlox/product-shell/language'
import { type Ref, useId } from 'react'
import { BrandGlyph } from '../site/brand.tsx'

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

/** Its owner opens it with `showModal`; Escape, a click outside and its button close it. */
export function DevelopmentDialog({ ref, language }: { ref: Ref<HTMLDialogElement>; language: Language }) {
  const titleId = useId()
  const texts = DEVELOPMENT_DIALOG_TEXTS[language]
  return (
    <dialog ref={ref} className="ui-dialog qvr-development-dialog" closedby="any" aria-labelledby={titleId}>
      <form method="dialog">
        <BrandGlyph size={30} />
        <h2 id={titleId}>{texts.title}</h2>
        <p>{texts.description}</p>
        <button type="submit" className="qvr-button qvr-button-accent">
          {texts.close}
        </button>
      </form>
    </dialog>
  )
}
