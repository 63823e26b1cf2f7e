/** Pressure of saturated vapour over water, or over ice below 0 °C, Pa (Magnus form of Alduchov and Eskridge). */
export function wallSaturationPressure(temperatureC: number): number {
  const exponent =
    temperatureC >= 0
      ? (17.625 * temperatureC) / (temperatureC + 243.04)
      : (22.587 * temperatureC) / (temperatureC + 273.86)
  return 610.94 * Math.exp(exponent)
}

/** Partial pressure of the vapour in air, Pa. */
export function airVaporPressure(temperatureC: number, humidityPct: number): number {
  return (wallSaturationPressure(temperatureC) * humidityPct) / 100
}
