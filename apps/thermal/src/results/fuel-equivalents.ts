import type { WoodSpecies } from '../texts/wood-species.ts'
import { nonNegativeOrNone } from './non-negative.ts'

/** Heating values and boiler efficiencies of the seasonal energy comparison. */
export const FUEL_CONSTANTS = {
  naturalGas: { lowerHeatingValueKwhPerM3: 9.3, efficiency: 0.9 },
  lpg: { lowerHeatingValueKwhPerKg: 12.8, densityKgPerL: 0.54, efficiency: 0.9 },
  coal: { lowerHeatingValueKwhPerKg: 7, efficiency: 0.75 },
  wood: {
    efficiency: 0.7,
    moisturePct: 20,
    kwhPerStackedM3: { pine: 1400, birch: 1500, oak: 1600 },
  },
} as const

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
