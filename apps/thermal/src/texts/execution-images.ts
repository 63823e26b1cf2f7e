import type { ExecutionMode } from './layer-kinds.ts'

interface ExecutionImage {
  path: string
  alt: string
}

const folder = '/calculators/heat-loss-app/images/execution'

/** The pictures beside the execution wizard's fields. */
export const executionImages: Readonly<Record<ExecutionMode | 'frame-cross', ExecutionImage>> = {
  solid: { path: `${folder}/solid.png`, alt: 'Объёмный фрагмент однородной стены' },
  frame: {
    path: `${folder}/frame.png`,
    alt: 'Схема каркасной стены с утеплителем, шириной и шагом стоек',
  },
  masonry: {
    path: `${folder}/masonry.png`,
    alt: 'Схема кладки: горизонтальный и вертикальный швы, длина и высота камня',
  },
  log: {
    path: `${folder}/log.png`,
    alt: 'Схема бревенчатой стены с диаметром бревна и шириной межвенцового паза',
  },
  'frame-cross': {
    path: `${folder}/frame-cross.png`,
    alt: 'Схема перекрёстного каркаса с утеплителем, шириной и толщиной поперечных брусков',
  },
}
