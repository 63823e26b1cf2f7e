/*
 * Supplies the English wording for the shape that HomeCopy sets, as constant data. It enters the
 * homeCopy table in index.ts under the key `en`. That table has no fallback from one language to
 * another, so a field added to HomeCopy needs its text here and in the other translations too.
 */
import type { HomeCopy } from './home-copy.ts'

/**
 * The keys of disciplines are ids, not words to translate: they stay the same in the other
 * languages and recur in stageBadges, which also has the id visualization that gets no label here.
 * The upper case of eyebrow and platformStatus is part of the text itself.
 */
export const en: HomeCopy = {
  metadata: {
    title: 'Quenvar — 9 CAD tools, one platform',
    description: 'A platform for fast, automated design and for preparing construction documentation.',
  },
  home: 'Quenvar — home',
  skip: 'Skip to content',
  brandCaption: 'The architecture of precise solutions',
  tools: 'Engineering tools',
  language: 'Interface language',
  eyebrow: 'BROWSER-BASED CAD PLATFORM',
  title: '9 CAD.',
  titleEnd: 'One platform.',
  prompt: 'Choose any discipline',
  orbit: 'Independent Quenvar disciplines',
  disciplines: {
    foundation: 'Foundations',
    walls: 'Walls',
    slab: 'Floor slabs',
    roof: 'Roofs',
    drain: 'Sewerage and drainage',
    heat: 'Heating',
    water: 'Water supply',
    electro: 'Electrical systems',
    vent: 'Ventilation',
  },
  development: 'In development',
  preview: 'Preview version',
  platformStatus: 'PLATFORM IN DEVELOPMENT',
  platformTitle: 'A fast path',
  platformTitleEnd: 'from sketch to documentation.',
  paragraphs: [
    'Quenvar is being built for a short design cycle: a simple interface for entering data and making design decisions, automation of repetitive tasks, and documentation generated from the current model.',
    'Each discipline will be usable on its own. Where people work together, the shared platform will connect their models and data.',
  ],
  principles: [
    {
      title: 'Design without unnecessary steps',
      text: 'A clear interface gets you from input data to design decisions faster.',
    },
    {
      title: 'A high degree of automation',
      text: 'Step by step, the platform takes over repetitive modelling, checks and the preparation of results.',
    },
    {
      title: 'Documentation from the model',
      text: 'The platform aims to generate drawings, reports and specifications automatically from current project data.',
    },
  ],
  footer: 'One platform. Nine disciplines.',
  progress: 'Building Quenvar · 2026',
}
