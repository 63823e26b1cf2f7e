import type { EnvelopeLayer, LayerResult } from '@marlox/thermal-core'

/** The conductivity that the whole layer has in the result, W/(m·K). */
export function effectiveConductivity(
  layer: EnvelopeLayer,
  result: LayerResult | undefined,
): number | undefined {
  return perMetre(layer, result?.thermalResistance)
}

/** The vapour permeability that the whole layer has in the result, mg/(m·h·Pa). */
export function effectivePermeability(
  layer: EnvelopeLayer,
  result: LayerResult | undefined,
): number | undefined {
  return perMetre(layer, result?.vaporResistance)
}

function perMetre({ thicknessMm }: EnvelopeLayer, resistance: number | undefined): number | undefined {
  return thicknessMm > 0 && resistance !== undefined && resistance > 0
    ? thicknessMm / 1000 / resistance
    : undefined
}
