import type { Calculated } from './wall-calculation.ts'

/** The inside air and the outer face of each calculated layer, °C, with the bounds that take in the outside air. */
export function temperatureLine({ input, result }: Calculated) {
  const temperatures = [
    input.insideTemperatureC,
    ...result.layers.flatMap(layer => layer.temperatureOutsideC ?? []),
  ]
  return {
    temperatures,
    lowest: Math.min(...temperatures, input.outsideTemperatureC),
    highest: Math.max(...temperatures),
  }
}
