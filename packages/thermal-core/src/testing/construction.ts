import type { EnvelopeClimate, EnvelopeInput, EnvelopeLayer, ThermalMaterial } from '../types.ts'

/** Moscow, in round figures. */
export const climate: EnvelopeClimate = {
  locality: 'Москва',
  region: 'Московская область',
  source: 'СП 131.13330.2025',
  coldFiveDayC: -25,
  heatingPeriodDays: 205,
  heatingPeriodMeanC: -2.2,
  coldMonthHumidityPct: 83,
  monthlyMeanTemperatureC: [-7.8, -6.9, -1.3, 6.5, 13.3, 17, 19.1, 17.1, 11.3, 5.2, -0.8, -5.2],
  monthlyVaporPressureHpa: [2.9, 3, 3.9, 5.9, 8.5, 11.7, 14, 13.2, 9.9, 7, 5.1, 3.7],
}

export function material(name: string, values: Partial<ThermalMaterial> = {}): ThermalMaterial {
  return { id: name, name, category: 'Прочее', source: 'паспорт', ...values }
}

/** The same conductivity under both conditions. */
export function conducting(conductivity: number, values: Partial<ThermalMaterial> = {}): ThermalMaterial {
  return material(`λ ${conductivity}`, {
    conductivityA: conductivity,
    conductivityB: conductivity,
    vaporPermeability: 0.1,
    densityKgM3: 1000,
    allowableMoistureIncreasePct: 2,
    ...values,
  })
}

export function layer(
  id: string,
  thicknessMm: number,
  values: Partial<EnvelopeLayer> | ThermalMaterial = {},
): EnvelopeLayer {
  const own = 'source' in values ? { material: values } : values
  return { id, name: id, kind: 'solid', thicknessMm, enabled: true, ...own }
}

export function wall(layers: EnvelopeLayer[], values: Partial<EnvelopeInput> = {}): EnvelopeInput {
  return {
    name: 'Наружная стена',
    kind: 'wall',
    operationCondition: 'B',
    insideTemperatureC: 20,
    insideHumidityPct: 55,
    outsideTemperatureC: -25,
    outsideHumidityPct: 83,
    climate,
    layers,
    ...values,
  }
}

/** A block wall faced with brick behind a film and a closed gap: winter moisture gathers before the film. */
export const filmWall = wall([
  layer(
    'block',
    300,
    conducting(0.15, { vaporPermeability: 0.2, densityKgM3: 500, allowableMoistureIncreasePct: 6 }),
  ),
  layer('gap', 20, { kind: 'air-gap' }),
  layer('film', 0, { kind: 'membrane', surfaceMassKgM2: 0.1, fixedVaporResistance: 2 }),
  layer(
    'brick',
    120,
    conducting(0.7, { vaporPermeability: 0.11, densityKgM3: 1800, allowableMoistureIncreasePct: 1.5 }),
  ),
])
