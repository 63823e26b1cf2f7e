import type { EnvelopeLayer } from '../types.ts'
import { isPositiveNumber } from './material-properties.ts'
import { stillAirPermeability } from './products.ts'

/** The two fields of the membrane editor and the vapour resistance they stand for. */
type MembraneFields = {
  sd: string
  resistance: string
  value?: number
}

function positive(value: number): number | undefined {
  return isPositiveNumber(value) ? value : undefined
}

/** Equivalent air layer Sd, m, from the vapour resistance, m²·h·Pa/mg. */
export function sdFromResistance(resistance: number | undefined): number | undefined {
  return isPositiveNumber(resistance) ? positive(resistance * stillAirPermeability) : undefined
}

/** Vapour resistance, m²·h·Pa/mg, from the equivalent air layer Sd, m. */
function resistanceFromSd(sd: number | undefined): number | undefined {
  return isPositiveNumber(sd) ? positive(sd / stillAirPermeability) : undefined
}

/** The vapour resistance that the layer table shows, m²·h·Pa/mg. */
export function tableVaporResistance(layer: EnvelopeLayer): number | undefined {
  if (layer.fixedVaporResistance !== undefined) return layer.fixedVaporResistance
  const permeability = layer.material?.vaporPermeability
  return isPositiveNumber(permeability) && isPositiveNumber(layer.thicknessMm)
    ? layer.thicknessMm / 1000 / permeability
    : undefined
}

/** Twelve significant digits hide the last bits of the conversion: 18 × 0.72 reads 12.96. */
function membraneNumberText(value: number | undefined): string {
  return isPositiveNumber(value) ? String(Number(value.toPrecision(12))) : ''
}

export function membraneFieldValues(resistance: number | undefined): MembraneFields {
  return {
    sd: membraneNumberText(sdFromResistance(resistance)),
    resistance: membraneNumberText(resistance),
    ...(isPositiveNumber(resistance) && { value: resistance }),
  }
}

const DECIMAL_TEXT = /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i

/** The fields after the user typed into one of them: the other follows, the typed text stays as it is. */
export function editMembraneField(field: 'sd' | 'resistance', text: string): MembraneFields {
  const typed = text.trim().replace(',', '.')
  const number = DECIMAL_TEXT.test(typed) ? Number(typed) : undefined
  return { ...membraneFieldValues(field === 'sd' ? resistanceFromSd(number) : number), [field]: text }
}

export function withMembraneResistance(layer: EnvelopeLayer, resistance: number | undefined): EnvelopeLayer {
  return layer.kind === 'membrane' && isPositiveNumber(resistance)
    ? { ...layer, fixedVaporResistance: resistance }
    : layer
}
