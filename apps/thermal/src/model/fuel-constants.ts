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
