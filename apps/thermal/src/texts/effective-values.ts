import type { LayerResult } from '@marlox/thermal-core'

/** The conductivity that the whole layer has in the result, W/(m·K). */
export function effectiveConductivity(result: LayerResult | undefined): number | undefined {
  return perMetre(result?.thicknessMm, result?.thermalResistance)
}

/** The vapour permeability that the whole layer has in the result, mg/(m·h·Pa). */
export function effectivePermeability(result: LayerResult | undefined): number | undefined {
  return perMetre(result?.thicknessMm, result?.vaporResistance)
}

function perMetre(thicknessMm = 0, resistance = 0): number | undefined {
  return thicknessMm > 0 && resistance > 0 ? thicknessMm / 1000 / resistance : undefined
}
