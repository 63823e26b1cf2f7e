import { FUEL_CONSTANTS } from '../model/fuel-constants.ts'
import { nonNegativeOrNone } from '../model/non-negative.ts'
import type { WoodSpecies } from '../texts/wood-species.ts'

export interface FuelEquivalents {
  naturalGasM3?: number
  lpgKg?: number
  lpgLiters?: number
  coalTonnes?: number
  woodStackedM3?: number
}

/** How much of each fuel gives a season's energy; nothing while the energy is unknown. */
export function fuelEquivalents(
  seasonalEnergyKwh: number | undefined,
  woodSpecies: WoodSpecies,
): FuelEquivalents {
  const energy = nonNegativeOrNone(seasonalEnergyKwh)
  if (energy === undefined) return {}
  const { naturalGas, lpg, coal, wood } = FUEL_CONSTANTS
  const lpgKg = energy / (lpg.lowerHeatingValueKwhPerKg * lpg.efficiency)
  return {
    naturalGasM3: energy / (naturalGas.lowerHeatingValueKwhPerM3 * naturalGas.efficiency),
    lpgKg,
    lpgLiters: lpgKg / lpg.densityKgPerL,
    coalTonnes: energy / (coal.lowerHeatingValueKwhPerKg * coal.efficiency * 1000),
    woodStackedM3: energy / (wood.kwhPerStackedM3[woodSpecies] * wood.efficiency),
  }
}
