/** Temperature, °C; density, kg/m³; heat capacity, J/(kg·K); dynamic viscosity, Pa·s (NIST). */
export const WATER_PROPERTIES: [number, number, number, number][] = [
  [0.01, 999.843, 4219.42, 0.00179114],
  [5.01, 999.966, 4205.02, 0.0015177],
  [10.01, 999.701, 4195.15, 0.00130552],
  [15.01, 999.1, 4188.45, 0.00113727],
  [20.01, 998.204, 4184.05, 0.00100135],
  [25.01, 997.044, 4181.31, 0.00088982],
  [30.01, 995.646, 4179.82, 0.000797052],
  [35.01, 994.029, 4179.26, 0.000718982],
  [40.01, 992.212, 4179.42, 0.000652606],
  [45.01, 990.208, 4180.15, 0.000595663],
  [50.01, 988.03, 4181.35, 0.000546424],
  [55.01, 985.688, 4182.96, 0.000503544],
  [60.01, 983.19, 4184.96, 0.000465964],
  [65.01, 980.545, 4187.33, 0.000432841],
  [70.01, 977.758, 4190.08, 0.000403493],
  [75.01, 974.836, 4193.21, 0.000377366],
  [80.01, 971.784, 4196.76, 0.000354006],
  [85.01, 968.604, 4200.76, 0.000333035],
  [90.01, 965.302, 4205.22, 0.000314139],
  [95.01, 961.88, 4210.18, 0.000297053],
]

/**
 * One row of the table without its temperature.
 */
interface WaterProperties {
  densityKgM3: number
  heatCapacityJkgK: number
  viscosityPaS: number
}

/** Interpolated in the table; nothing outside it. */
export function waterPropertiesAt(temperatureC: number): WaterProperties | undefined {
  // Finds the first row at least as warm, which needs the rows in rising order. Above 95.01 °C,
  // and for NaN, there is none and the index is -1.
  const above = WATER_PROPERTIES.findIndex(([rowC]) => rowC >= temperatureC)
  // Water colder than the first row still finds row 0, so it needs a check of its own.
  if (above < 0 || temperatureC < WATER_PROPERTIES[0]![0]) return undefined
  const high = WATER_PROPERTIES[above]!
  // Exactly 0.01 °C has no row before it; `high` then serves as both, and the fraction is set to 0
  // instead of 0/0.
  const low = WATER_PROPERTIES[above - 1] ?? high
  // 40 °C lies between 35.01 and 40.01: 4.99 / 5 = 0.998, a density of about 992.216 kg/m³.
  const fraction = low === high ? 0 : (temperatureC - low[0]) / (high[0] - low[0])
  const between = (column: 1 | 2 | 3) => low[column] + (high[column] - low[column]) * fraction
  return { densityKgM3: between(1), heatCapacityJkgK: between(2), viscosityPaS: between(3) }
}
