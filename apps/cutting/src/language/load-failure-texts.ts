import type { Language } from '@marlox/product-shell/language'

/** Kept out of the catalogues, since they are shown when one cannot be loaded. */
export const LOAD_FAILURE_TEXTS: Record<Language, { error: string; retry: string }> = {
  de: {
    error: 'Die Sprache konnte nicht geladen werden. Bitte versuchen Sie es erneut.',
    retry: 'Erneut versuchen',
  },
  en: { error: 'Could not load the language. Please try again.', retry: 'Retry' },
  es: { error: 'No se pudo cargar el idioma. Inténtelo de nuevo.', retry: 'Reintentar' },
  fr: { error: 'Impossible de charger la langue. Veuillez réessayer.', retry: 'Réessayer' },
  ru: { error: 'Не удалось загрузить язык. Повторите попытку.', retry: 'Повторить' },
}
