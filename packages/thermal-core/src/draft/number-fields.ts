/** The numbers of a construction, by the record that holds them. The user may leave each of them empty. */
export const NUMBER_FIELDS = {
  conditions: ['insideTemperatureC', 'insideHumidityPct', 'outsideTemperatureC', 'outsideHumidityPct'],
  construction: ['areaM2'],
  climate: ['coldFiveDayC', 'heatingPeriodDays', 'heatingPeriodMeanC', 'coldMonthHumidityPct'],
  layer: [
    'thicknessMm',
    'secondaryFraction',
    'homogeneity',
    'surfaceMassKgM2',
    'fixedThermalResistance',
    'fixedVaporResistance',
  ],
  material: [
    'densityKgM3',
    'heatCapacityKjKgC',
    'conductivityA',
    'conductivityB',
    'vaporPermeability',
    'heatAbsorptionA',
    'heatAbsorptionB',
    'surfaceMassKgM2',
    'allowableMoistureIncreasePct',
  ],
  frame: ['studWidthMm', 'studStepMm', 'profileFlangeWidthMm'],
  crossMembers: ['memberWidthMm', 'memberDepthMm', 'memberStepMm'],
  masonry: ['unitWidthMm', 'unitHeightMm', 'horizontalJointMm', 'verticalJointMm'],
  log: ['diameterMm', 'grooveWidthMm'],
} as const
