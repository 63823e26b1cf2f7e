/*
 * Holds two solvers of the same floor section to one set of expectations, then to each other, and
 * finally checks the built-in field against an analytic series. The shared tests run once for each
 * solver through a common `calculate` signature, mostly on a coarse mesh. The series test calls
 * solveSectionField directly, because it needs fixed face coefficients.
 */
import { describe, expect, test } from 'vitest'
import { compileSectionModule } from '../../compile-module.ts'
import type { SectionInput } from '../contract.ts'
import { loadModuleBackend } from '../module/module-backend.ts'
import { HEAVY_FLOOR, PLAIN_FLOOR } from '../testing/floors.ts'
import { calculateSection } from './calculate-section.ts'
import { SECTION_MESSAGES } from './messages.ts'
import { solveSectionField } from './section-field.ts'
import { sectionNumbers } from './section-numbers.ts'
import { heatPerArea, type SectionResult, surfaceRipple } from './section-result.ts'

/**
 * Compiled once at load, since the tables of describe.each need the function before any test runs.
 */
const module = await loadModuleBackend(await compileSectionModule())

/** The built-in solver needs seconds for a fine mesh, and most of what is tested here does not depend on it. */
const COARSE = 3

describe.each([
  ['the built-in solver', calculateSection],
  ['the compiled module', module.calculate],
])('%s', (_, calculate) => {
  // A refused floor has no result, so a change passed here must be one that the solvers accept.
  const resultOf = (change: Partial<SectionInput>, meshFactor = COARSE) =>
    calculate({ ...PLAIN_FLOOR, ...change }, meshFactor).result!

  test('gives the worked example', () => {
    // The full mesh is needed here, as the cell count and the last digits depend on it.
    const result = resultOf({}, 1)
    expect(result).toMatchObject({
      cells: 15_080,
      exchangeIterations: 6,
      meanSurfaceAboveC: expect.closeTo(28.93, 2),
      supplySurfaceC: expect.closeTo(30.58, 2),
      returnSurfaceC: expect.closeTo(28.09, 2),
      heatAboveWm: expect.closeTo(29.74, 2),
      heatBelowWm: expect.closeTo(2.563, 3),
      coefficientAboveWm2K: expect.closeTo(11.1, 2),
    })
    // 40 fine columns at each pipe and 65 of 2 mm between them make 145, and the two axes are
    // added; 15,080 cells are these 145 columns by 104 rows.
    expect(result.profile).toHaveLength(147)
    expect([result.profile[0]!.xMm, result.profile.at(-1)!.xMm]).toEqual([0, 150])
    // More than the 30.58 - 28.09 = 2.49 between the axes, so an extreme of the surface lies off
    // them.
    expect(surfaceRipple(result)).toBeCloseTo(2.51, 2)
  })

  test('mirrors the profile when supply and return are swapped', () => {
    // Reversing puts the mirrored points back in order of rising x.
    const mirrored = resultOf({ supplyC: 35, returnC: 45 }).profile.toReversed()
    expect(resultOf({}).profile).toEqual(
      mirrored.map(({ xMm, temperatureC }) => ({
        xMm: expect.closeTo(150 - xMm, 9),
        temperatureC: expect.closeTo(temperatureC, 5),
      })),
    )
  })

  test('finds no flow and no coefficient where everything is equally warm', () => {
    // The right side is zero, so conjugate gradients stop before the first step, and the law of
    // rising heat gives a coefficient of 0 at no difference.
    expect(resultOf({ supplyC: 20, returnC: 20 }, 1)).toMatchObject({
      exchangeIterations: 2,
      iterations: 0,
      coefficientAboveWm2K: 0,
      heatAboveWm: 0,
      heatBelowWm: 0,
      pipeHeatWm: 0,
    })
  })

  test('passes the mean flows through covering, layers and ground as through resistances in series', () => {
    const result = resultOf({
      covering: { kind: 'laminate', thicknessMm: 9 },
      lowerBoundary: 'ground',
      outdoorC: -25,
    })
    // 9 mm of laminate, scaled from 0.055 m²·K/W at 8 mm, gives 0.062, and the underlay 0.056:
    // together 0.117 m²·K/W.
    const laminateWithUnderlay = (0.009 * 0.055) / 0.008 + 0.002 / 0.036
    // Sideways flow cancels out over the whole spacing, so the mean drop is the mean flux times
    // the resistance, however uneven the surface is.
    expect(result.meanScreedC - result.meanSurfaceAboveC).toBeCloseTo(
      heatPerArea(result.heatAboveWm, 150) * laminateWithUnderlay,
      5,
    )
    // Under the pipes the screed is a few degrees colder than the water.
    const underPipesC = -25 + heatPerArea(result.heatBelowWm, 150) * (0.05 / 0.034 + 2.1 + 1 / 6)
    // The result holds no mean for the plane of the pipes, so it is worked back from outdoors and
    // only bracketed.
    expect(underPipesC).toBeGreaterThan(34)
    expect(underPipesC).toBeLessThan(40)
  })

  test('takes no notice of insulation under a slab that is not there', () => {
    // Exact equality is fair: a layer of 0 mm adds no rows, so both floors give the same system.
    expect(resultOf({ insulationBelowSlab: { kind: 'eps', thicknessMm: 80 } })).toEqual(resultOf({}))
  })

  // The pipe is 16 mm wide, and equality already fails the fit. A spacing of 4100 mm needs 2040
  // cells between the pipes, above 2000; 2000 by 500 mm keeps each stretch short but exceeds
  // 250,000 cells in all. At 1e200 the squared residual overflows, the solver stops at zero, and
  // the heat balance refuses the field.
  test.each<[Partial<SectionInput>, string]>([
    [{ spacingMm: 16 }, SECTION_MESSAGES[1]],
    [{ screedMm: 16 }, SECTION_MESSAGES[1]],
    [{ pipeWallMm: 0 }, SECTION_MESSAGES[1]],
    [{ pipeWallMm: 8 }, SECTION_MESSAGES[1]],
    [{ supplyC: Number.NaN }, SECTION_MESSAGES[1]],
    [{ insulationMm: 0 }, SECTION_MESSAGES[1]],
    [{ spacingMm: 4100 }, SECTION_MESSAGES[2]],
    [{ insulationMm: 1e300 }, SECTION_MESSAGES[2]],
    [{ spacingMm: 2000, screedMm: 500 }, SECTION_MESSAGES[3]],
    [{ supplyC: 1e200 }, SECTION_MESSAGES[6]],
    [{ lowerBoundary: 'ground' }, 'Для грунта нужна расчётная внешняя температура'],
  ])('refuses %o', (change, issue) => {
    // No coarse factor here: at 3 the spacing of 4100 mm would need only 680 cells there and pass
    // the limit.
    expect(calculate({ ...PLAIN_FLOOR, ...change })).toEqual({ issue })
  })
})

/**
 * The order is fixed, so two results can be compared index by index.
 */
function temperaturesOf(result: SectionResult): number[] {
  const points = [...result.profile, ...result.screedProfile].map(point => point.temperatureC)
  return [...points, result.meanSurfaceAboveC, result.meanSurfaceBelowC, result.meanScreedC]
}

// Some cases aim at the mesh: a 1.1 mm wall makes the fine step smaller than 0.25 mm, and at 17 mm
// spacing the fine bands are cut to 8.4 mm, leaving 0.2 mm between them. Others reverse the flows
// or bring the mean difference near 0, where the exchange law changes.
test.each<[string, Partial<SectionInput>]>([
  ['every layer', HEAVY_FLOOR],
  ['a bare screed over cold air', { insulationDisabled: true, airBelowC: -30, screedKind: 'concrete' }],
  [
    'the ground',
    { lowerBoundary: 'ground', outdoorC: -38, covering: { kind: 'quartzVinyl', thicknessMm: 4 } },
  ],
  [
    'a timber floor',
    { slab: { kind: 'timber', thicknessMm: 200 }, screedKind: 'semiDry', insulationKind: 'eps' },
  ],
  ['a cooled floor over a warm room', { supplyC: 14, returnC: 17, airAboveC: 26, airBelowC: 30 }],
  ['water that is on average as warm as the air', { supplyC: 25, returnC: 15 }],
  ['a thin wall under a thin cover', { pipeDiameterMm: 12, pipeWallMm: 1.1, screedMm: 12.5, spacingMm: 75 }],
  ['pipes that almost touch', { spacingMm: 17 }],
])('both solvers agree on %s', (_, change) => {
  const floor = { ...PLAIN_FLOOR, ...change }
  const builtIn = calculateSection(floor, COARSE).result!
  const compiled = module.calculate(floor, COARSE).result!
  // Counts must match exactly, flows only closely; the conjugate-gradient iterations are left free
  // to differ.
  expect(compiled).toMatchObject({
    cells: builtIn.cells,
    exchangeIterations: builtIn.exchangeIterations,
    heatAboveWm: expect.closeTo(builtIn.heatAboveWm, 4),
    heatBelowWm: expect.closeTo(builtIn.heatBelowWm, 4),
    pipeHeatWm: expect.closeTo(builtIn.pipeHeatWm, 4),
  })
  // Exact, so both solvers must work out the mesh nodes with the same arithmetic.
  expect(compiled.profile.map(point => point.xMm)).toEqual(builtIn.profile.map(point => point.xMm))
  expect(temperaturesOf(compiled)).toEqual(temperaturesOf(builtIn).map(value => expect.closeTo(value, 5)))
})

// The series takes each pipe for a line source, which a screed unlike the pipe bears out only at a wide spacing.
test.each([
  [150, 70, 1.2, 11],
  [100, 50, 1.2, 25],
  [300, 70, 0.46, 11],
])(
  'pipes %i mm apart in a half-space give the heat of the series solution',
  (spacingMm, screedMm, conductivity, coefficient) => {
    const [spacing, radius] = [spacingMm / 1000, 0.008]
    // The pipe lies on the bottom of the screed, so its axis is one radius up: under 70 mm it is
    // 62 mm deep.
    const depth = screedMm / 1000 - radius
    // The film at the surface counts as extra material, conductivity over coefficient thick: 1.2 /
    // 11 is 0.109 m.
    let sum =
      Math.log(spacing / (2 * Math.PI * radius)) +
      (2 * Math.PI * (depth + conductivity / coefficient)) / spacing
    // Each wave corrects for the surface between pipes and fades fast with depth: in the first
    // case n = 1 adds only 0.0036 to about 8.26.
    for (let n = 1; n <= 50; n++) {
      const wave = (2 * Math.PI * n) / spacing
      const reflection = (wave * conductivity - coefficient) / (wave * conductivity + coefficient)
      sum += (reflection * Math.exp(-2 * wave * depth)) / n
    }
    // The second term is the pipe wall, from 6 to 8 mm radius. The first case comes to about 1.23
    // m·K/W, or 20.4 W/m for each pipe.
    const resistance = sum / (2 * Math.PI * conductivity) + Math.log(8 / 6) / (2 * Math.PI * 0.35)

    // Equal water in both pipes makes every pipe alike, as the series assumes.
    const { numbers } = sectionNumbers({
      ...PLAIN_FLOOR,
      spacingMm,
      screedMm,
      returnC: 45,
      insulationMm: 200,
    })
    // Insulation that conducts like the screed makes one uniform body reaching 200 mm below the
    // pipes.
    const halfSpace = { ...numbers!, screedConductivity: conductivity, insulationConductivity: conductivity }
    // A coefficient of 0 below closes the underside, so all the heat has to leave upward.
    const { heatAboveWm } = solveSectionField(halfSpace, coefficient, 0).result!
    // The result counts two pipes, hence the half; 25 K is the water at 45 °C over air at 20 °C.
    expect(Math.abs(heatAboveWm / 2 / (25 / resistance) - 1)).toBeLessThan(0.003)
  },
)
