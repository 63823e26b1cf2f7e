/*
 * Holds the German interface texts as one constant object without logic. index.ts imports it and
 * files it under `de` in homeCopy, so a reader picks the language first and the text second. The
 * HomeCopy annotation makes the type check report a missing or misspelt field. It can't do so for
 * discipline ids, because `disciplines` accepts any string as a key.
 */
import type { HomeCopy } from './home-copy.ts'

/**
 * The count of nine is written out in metadata.title, title and footer and matches the nine
 * entries of disciplines, so a new discipline changes four places here. platformTitle and
 * platformTitleEnd read on as one sentence and have to be translated together.
 */
export const de: HomeCopy = {
  metadata: {
    title: 'Quenvar — 9 CAD-Werkzeuge, eine Plattform',
    description: 'Eine Plattform für schnelles, automatisiertes Planen und das Erstellen von Planunterlagen.',
  },
  home: 'Quenvar — Startseite',
  skip: 'Zum Inhalt',
  brandCaption: 'Architektur präziser Lösungen',
  tools: 'Ingenieurwerkzeuge',
  language: 'Sprache der Benutzeroberfläche',
  eyebrow: 'BROWSERBASIERTE CAD-PLATTFORM',
  title: '9 CAD.',
  titleEnd: 'Eine Plattform.',
  prompt: 'Wählen Sie eine Fachrichtung',
  orbit: 'Unabhängige Quenvar-Fachrichtungen',
  disciplines: {
    foundation: 'Fundamente',
    walls: 'Wände',
    slab: 'Geschossdecken',
    roof: 'Dächer',
    drain: 'Abwasser und Drainage',
    heat: 'Heizung',
    water: 'Wasserversorgung',
    electro: 'Elektrotechnik',
    vent: 'Lüftung',
  },
  development: 'In Entwicklung',
  preview: 'Vorabversion',
  platformStatus: 'PLATTFORM IN ENTWICKLUNG',
  platformTitle: 'Der schnelle Weg',
  platformTitleEnd: 'vom Entwurf zu den Planunterlagen.',
  paragraphs: [
    'Quenvar wird für kurze Planungszyklen entwickelt: eine einfache Oberfläche für Eingaben und Planungsentscheidungen, automatisierte Routineaufgaben und Planunterlagen, die aus dem aktuellen Modell entstehen.',
    'Jede Fachrichtung soll sich für sich allein nutzen lassen. Wo mehrere zusammenarbeiten, wird die gemeinsame Plattform Modelle und Daten verbinden.',
  ],
  principles: [
    {
      title: 'Planen ohne unnötige Schritte',
      text: 'Eine klare Oberfläche führt schneller von den Eingaben zu den Planungsentscheidungen.',
    },
    {
      title: 'Ein hoher Automatisierungsgrad',
      text: 'Wiederkehrende Modellierarbeit, Prüfungen und die Aufbereitung der Ergebnisse übernimmt nach und nach die Plattform.',
    },
    {
      title: 'Planunterlagen aus dem Modell',
      text: 'Zeichnungen, Berichte und Stücklisten sollen automatisch aus den aktuellen Projektdaten entstehen.',
    },
  ],
  footer: 'Eine Plattform. Neun Fachrichtungen.',
  progress: 'Quenvar entsteht · 2026',
}
