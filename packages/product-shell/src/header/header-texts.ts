/**
 * Holds the fixed words of the tool header by language code and picks one set for a page, with
 * Russian as the fallback.
 */
export interface HeaderTexts {
  /** Small caption before the title of the tool. */
  family: string
  /** Name of the menu button. */
  choose: string
  /** Heading of the menu. */
  title: string
  home: string
}

const headerTexts: Record<string, HeaderTexts> = {
  ru: {
    family: 'ИНЖЕНЕРНЫЕ ИНСТРУМЕНТЫ',
    choose: 'Выбрать инструмент',
    title: 'Инструменты Marlox',
    home: 'Главная Marlox',
  },
  en: {
    family: 'ENGINEERING TOOLS',
    choose: 'Choose a calculator',
    title: 'Marlox calculators',
    home: 'Marlox home',
  },
  de: {
    family: 'INGENIEURWERKZEUGE',
    choose: 'Rechner auswählen',
    title: 'Marlox-Rechner',
    home: 'Marlox-Startseite',
  },
  es: {
    family: 'HERRAMIENTAS DE INGENIERÍA',
    choose: 'Elegir calculadora',
    title: 'Calculadoras Marlox',
    home: 'Inicio de Marlox',
  },
  fr: {
    family: 'OUTILS D’INGÉNIERIE',
    choose: 'Choisir un calculateur',
    title: 'Calculateurs Marlox',
    home: 'Accueil Marlox',
  },
}

/**
 * The own-property check matters for a language such as "constructor": a plain lookup would find
 * what every object inherits and return a function. An unlisted or empty code gets the Russian set
 * too.
 */
export function headerTextsFor(language: string): HeaderTexts {
  return (Object.hasOwn(headerTexts, language) && headerTexts[language]) || headerTexts.ru!
}
