/*
 * Contains the French texts in the form of HomeCopy, as data without behaviour. index.ts imports
 * the object and offers it under `fr` next to the other languages. The field names are the
 * contract with the code that reads them, so a translator changes the values and leaves the keys
 * alone.
 */
import type { HomeCopy } from './home-copy.ts'

export const fr: HomeCopy = {
  metadata: {
    title: 'Quenvar — 9 outils CAD, une plateforme',
    description:
      'Une plateforme pour concevoir vite et de façon automatisée, et pour préparer les documents d’exécution.',
  },
  home: 'Quenvar — accueil',
  skip: 'Aller au contenu',
  brandCaption: 'L’architecture des solutions précises',
  tools: 'Outils d’ingénierie',
  language: 'Langue de l’interface',
  eyebrow: 'PLATEFORME CAD DANS LE NAVIGATEUR',
  title: '9 CAD.',
  titleEnd: 'Une plateforme.',
  prompt: 'Choisissez une discipline',
  orbit: 'Disciplines Quenvar indépendantes',
  disciplines: {
    foundation: 'Fondations',
    walls: 'Murs',
    slab: 'Planchers',
    roof: 'Toitures',
    drain: 'Assainissement et drainage',
    heat: 'Chauffage',
    water: 'Alimentation en eau',
    electro: 'Électricité',
    vent: 'Ventilation',
  },
  development: 'En développement',
  preview: 'Version préliminaire',
  platformStatus: 'PLATEFORME EN DÉVELOPPEMENT',
  platformTitle: 'Un chemin rapide',
  platformTitleEnd: 'de l’esquisse à la documentation.',
  paragraphs: [
    'Quenvar est pensé pour un cycle de conception court\u00a0: une interface simple pour saisir les données et prendre les décisions de conception, des tâches répétitives automatisées et une documentation produite à partir du modèle à jour.',
    'Chaque discipline pourra s’utiliser seule. Quand il faut collaborer, la plateforme commune reliera les modèles et les données.',
  ],
  principles: [
    {
      title: 'Concevoir sans étapes superflues',
      text: 'Une interface claire mène plus vite des données de départ aux décisions de conception.',
    },
    {
      title: 'Un haut degré d’automatisation',
      text: 'La plateforme prend peu à peu en charge la modélisation répétitive, les vérifications et la préparation des résultats.',
    },
    {
      title: 'La documentation issue du modèle',
      text: 'La plateforme vise à produire automatiquement plans, rapports et nomenclatures à partir des données à jour du projet.',
    },
  ],
  footer: 'Une plateforme. Neuf disciplines.',
  progress: 'Quenvar prend forme · 2026',
}
