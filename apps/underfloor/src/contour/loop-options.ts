// The choices of a loop. A stored value that is not on offer stands first in its list, so that it is not lost from view.
import { numberFieldText } from '@marlox/ui'
import { PIPE_SIZES, type PipeSize } from '@marlox/underfloor-core'

export function numberOptions(offered: number[], current: number, unit: string) {
  const values = offered.includes(current) ? offered : [current, ...offered]
  return values.map(value => ({ value, label: `${value} ${unit}` }))
}

export function pipeValue({ pipeDiameterMm, pipeWallMm }: PipeSize): string {
  return `${pipeDiameterMm}x${pipeWallMm}`
}

export function pipeOfValue(value: string): PipeSize {
  const [diameter, wall] = value.split('x')
  return { pipeDiameterMm: Number(diameter), pipeWallMm: Number(wall) }
}

function isOnOffer(pipe: PipeSize): boolean {
  return PIPE_SIZES.some(offered => pipeValue(offered) === pipeValue(pipe))
}

export function pipeOptions(current: PipeSize) {
  const offered = PIPE_SIZES.map(pipe => ({ value: pipeValue(pipe), label: pipeLabel(pipe, false) }))
  if (isOnOffer(current)) return offered
  return [
    { value: pipeValue(current), label: `${current.pipeDiameterMm}×${current.pipeWallMm} мм` },
    ...offered,
  ]
}

/** Where the selection took a wall of 2.2 mm, the wider bore of the 2 mm trade variant is named beside it. */
export function pipeLabel({ pipeDiameterMm, pipeWallMm }: PipeSize, isAutomatic: boolean): string {
  const hasVariant = isAutomatic && pipeWallMm === 2.2 && isOnOffer({ pipeDiameterMm, pipeWallMm: 2 })
  const diameter = numberFieldText(pipeDiameterMm)
  return `${diameter}×${numberFieldText(pipeWallMm)}${hasVariant ? ` (${diameter}×2)` : ''} мм`
}
