export const saturationPressureNote =
  'Давление насыщенного пара: формула (8.9) СП 50.13330.2024; ниже −40 °C до −65 °C — расчётная экстраполяция по решению пользователя.'

/** Saturation vapour pressure, Pa (SP 50.13330, formula 8.9); NaN outside −65…+45 °C. */
export function saturationPressure(temperatureC: number): number {
  if (!(temperatureC >= -65 && temperatureC <= 45)) return Number.NaN
  return 1.84e11 * Math.exp(-5330 / (273 + temperatureC))
}

/** Vapour pressure of air that cannot hold more than saturation, Pa. */
export function cappedVaporPressure(temperatureC: number, pressurePa: number): number {
  if (!Number.isFinite(pressurePa) || pressurePa < 0) return Number.NaN
  return Math.min(pressurePa, saturationPressure(temperatureC))
}

/**
 * Where inside a layer the relative humidity is highest, as a fraction of its thickness from the inner face, with
 * temperature and vapour pressure both linear. Nothing when the highest value lies on a face.
 */
export function tangencyPoint(
  insideC: number,
  outsideC: number,
  insidePa: number,
  outsidePa: number,
): number | undefined {
  const known = [saturationPressure(insideC), saturationPressure(outsideC), insidePa, outsidePa]
  if (!known.every(Number.isFinite)) return undefined
  const temperatureChange = outsideC - insideC
  const pressureChange = outsidePa - insidePa
  if (temperatureChange * pressureChange <= 0 || insidePa <= 0 || outsidePa <= 0) return undefined

  // Has the sign of the slope of ln(p/E).
  const slope = (x: number) =>
    pressureChange * (273 + insideC + temperatureChange * x) ** 2 -
    5330 * temperatureChange * (insidePa + pressureChange * x)
  if (slope(0) <= 0 || slope(1) >= 0) return undefined

  let lower = 0
  let upper = 1
  for (let step = 0; step < 40; step++) {
    const middle = (lower + upper) / 2
    if (slope(middle) > 0) lower = middle
    else upper = middle
  }
  return (lower + upper) / 2
}

/** Highest ratio of vapour pressure to saturation pressure inside a layer; 1 is saturation. */
export function peakSaturationRatio(
  insideC: number,
  outsideC: number,
  insidePa: number,
  outsidePa: number,
): number {
  const ratio = (x: number) =>
    (insidePa + (outsidePa - insidePa) * x) / saturationPressure(insideC + (outsideC - insideC) * x)
  const inside = tangencyPoint(insideC, outsideC, insidePa, outsidePa) ?? 0
  return Math.max(ratio(0), ratio(inside), ratio(1))
}
