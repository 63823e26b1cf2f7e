import { findCatalogueMaterial } from '../../materials/catalogue.ts'
import { brickMasonryTemplates } from '../../materials/masonry.ts'
import type { EnvelopeLayer } from '../../types.ts'
import { logCupRatio } from '../execution/execution-geometry.ts'

const oneDecimal = new Intl.NumberFormat('ru-RU', { maximumFractionDigits: 1 })

function formatOneDecimal(value: number): string {
  return oneDecimal.format(value)
}

function crossMembersText({ execution }: EnvelopeLayer): string {
  const material = execution?.mode === 'frame' ? execution.cross?.material?.name : undefined
  return material ? `перекрёстный каркас из «${material}»` : 'перекрёстный каркас'
}

/**
 * The name a layer has unless the user gives another. Shared links leave such names out and rebuild them here, so the
 * same layer must get the same text from one release to the next.
 */
export function layerDisplayName(layer: EnvelopeLayer): string {
  const main = layer.material?.name
  const second = layer.secondaryMaterial
  const studs = second ? `каркас из «${second.name}»` : 'каркас'
  switch (layer.kind) {
    case 'frame':
      return main ? `${main} (${studs})` : 'Каркас'
    case 'cross-frame':
      return main ? `${main} (${studs}; ${crossMembersText(layer)})` : 'Перекрёстный каркас'
    case 'masonry': {
      if (!main) return 'Кладка'
      const brick = brickMasonryTemplates.find(template => template.materialId === layer.material?.id)
      // The name of a brick that the user renamed tells another brick's density.
      if (brick && main === findCatalogueMaterial(brick.materialId)?.name) return brick.name
      return second ? `${main} (кладка на «${second.name}»)` : `${main} (кладка)`
    }
    case 'log': {
      if (!main) return 'Бревенчатая стена'
      const ratio = logCupRatio(layer)
      return ratio === undefined
        ? `${main} (бревно)`
        : `${main} (коэффициент чашки ${formatOneDecimal(ratio)} %)`
    }
    default:
      return main || layer.name
  }
}
