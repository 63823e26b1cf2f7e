/*
 * Provides the Spanish texts as a constant that index.ts places under `es` in homeCopy. Nothing is
 * computed here: the strings are used as they are written, so punctuation and capitals have to be
 * right in the source. The HomeCopy type guards the set of fields, while the wording and the
 * length of the lists are left to the translator.
 */
import type { HomeCopy } from './home-copy.ts'

/**
 * paragraphs and principles are lists without a fixed length in the type. A dropped item still
 * compiles and leaves Spanish with fewer entries than the other languages, so keep two paragraphs
 * and three principles in the same order as there.
 */
export const es: HomeCopy = {
  metadata: {
    title: 'Quenvar — 9 herramientas CAD, una plataforma',
    description:
      'Una plataforma para diseñar de forma rápida y automatizada y elaborar la documentación de ejecución.',
  },
  home: 'Quenvar — inicio',
  skip: 'Ir al contenido',
  brandCaption: 'La arquitectura de las soluciones precisas',
  tools: 'Herramientas de ingeniería',
  language: 'Idioma de la interfaz',
  eyebrow: 'PLATAFORMA CAD EN EL NAVEGADOR',
  title: '9 CAD.',
  titleEnd: 'Una plataforma.',
  prompt: 'Elija cualquier disciplina',
  orbit: 'Disciplinas independientes de Quenvar',
  disciplines: {
    foundation: 'Cimientos',
    walls: 'Muros',
    slab: 'Forjados',
    roof: 'Cubiertas',
    drain: 'Saneamiento y drenaje',
    heat: 'Calefacción',
    water: 'Suministro de agua',
    electro: 'Instalación eléctrica',
    vent: 'Ventilación',
  },
  development: 'En desarrollo',
  preview: 'Versión preliminar',
  platformStatus: 'PLATAFORMA EN DESARROLLO',
  platformTitle: 'Un camino rápido',
  platformTitleEnd: 'del boceto a la documentación.',
  paragraphs: [
    'Quenvar está pensado para un ciclo de diseño corto: una interfaz sencilla para introducir los datos de partida y tomar decisiones de diseño, tareas repetitivas automatizadas y documentación generada a partir del modelo actual.',
    'Cada disciplina podrá usarse por separado. Cuando haga falta colaborar, la plataforma común conectará los modelos y los datos.',
  ],
  principles: [
    {
      title: 'Diseño sin pasos innecesarios',
      text: 'Con una interfaz clara se llega antes de los datos de partida a las decisiones de diseño.',
    },
    {
      title: 'Un alto grado de automatización',
      text: 'La plataforma asume poco a poco el modelado repetitivo, las comprobaciones y la preparación de los resultados.',
    },
    {
      title: 'Documentación a partir del modelo',
      text: 'El objetivo de la plataforma es generar automáticamente planos, informes y especificaciones a partir de los datos actuales del proyecto.',
    },
  ],
  footer: 'Una plataforma. Nueve disciplinas.',
  progress: 'Desarrollando Quenvar · 2026',
}
