/*
 * Pairs the make-ups of the execution wizard with a picture and its alternative text. The key type
 * makes a new ExecutionMode fail to compile until it has a picture.
 */
import type { ExecutionMode } from './layer-kinds.ts'

interface ExecutionImage {
  path: string
  alt: string
}

/**
 * An absolute path that repeats the base set in vite.config.ts, so the two must change together.
 */
const FOLDER = '/calculators/heat-loss-app/images/execution'

/** The pictures beside the execution wizard's fields. */
export const executionImages: Readonly<Record<ExecutionMode | 'frame-cross', ExecutionImage>> = {
  solid: { path: `${FOLDER}/solid.png`, alt: 'Объёмный фрагмент однородной стены' },
  frame: {
    path: `${FOLDER}/frame.png`,
    alt: 'Схема каркасной стены с утеплителем, шириной и шагом стоек',
  },
  masonry: {
    path: `${FOLDER}/masonry.png`,
    alt: 'Схема кладки: горизонтальный и вертикальный швы, длина и высота камня',
  },
  log: {
    path: `${FOLDER}/log.png`,
    alt: 'Схема бревенчатой стены с диаметром бревна и шириной межвенцового паза',
  },
  'frame-cross': {
    path: `${FOLDER}/frame-cross.png`,
    alt: 'Схема перекрёстного каркаса с утеплителем, шириной и толщиной поперечных брусков',
  },
}
