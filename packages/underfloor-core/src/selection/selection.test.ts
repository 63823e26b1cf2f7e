/*
 * Holds the supply fit and the variant selection to worked numbers, on two backends that run the
 * same cases: the plain searches and the compiled module. The plain searches borrow the module's
 * calculation, so a difference between the two lies in the searching. Stubbed calculations take
 * the place of the solver where rounding, refusal or the order of the search is the point. The
 * later tests compare whole selections, find the area at which the pressure limit bites, and check
 * the reasons given for failure.
 */
import { describe, expect, test, vi } from 'vitest'
import { compileSectionModule } from '../../compile-module.ts'
import { BUILT_IN_BACKEND, searchingBackend } from '../built-in-backend.ts'
import { contourHydraulics } from '../contour/hydraulics.ts'
import type { AutoFlags, SectionInput, SelectionRequest } from '../contract.ts'
import { loadModuleBackend } from '../module/module-backend.ts'
import { SECTION_MESSAGES } from '../section/messages.ts'
import { heatPerArea, surfaceRipple } from '../section/section-result.ts'
import { FREE_SELECTION, PLAIN_FLOOR } from '../testing/floors.ts'
import { checkSupplyShift, fitSurface } from './fit-surface.ts'
import { selectVariant } from './select-variant.ts'

/**
 * Awaited at the top level because the tables of describe.each below need the finished backend
 * while the tests are still being collected.
 */
const module = await loadModuleBackend(await compileSectionModule())

/** The built-in searches, over the module's plain calculation: over their own they would take many minutes. */
const searching = searchingBackend(module.calculate)

const BACKENDS = [
  ['the plain searches', searching],
  ['the compiled module', module],
] as const

/**
 * The leading space here and the trailing one in the next constant let a reason be set between
 * them without further punctuation.
 */
const KEPT = ' Подтверждённые параметры сохранены.'
const NO_VARIANT = 'Не найден вариант, обеспечивающий P с выбранными фиксированными параметрами. '

/**
 * Names the choices to be fixed; the rest stay free. The flags are spread last, so an auto inside
 * the change has no effect: selecting({ loadWm2: 45 }, ['pipe']) frees spacing, supply and drop.
 */
function selecting(change: Partial<SelectionRequest>, fixed: (keyof AutoFlags)[] = []): SelectionRequest {
  const auto = { ...FREE_SELECTION.auto, ...Object.fromEntries(fixed.map(flag => [flag, false])) }
  return { ...FREE_SELECTION, ...change, auto }
}

describe.each(BACKENDS)('the supply fit by %s', (_, backend) => {
  test('keeps the drop and meets the target within 0.01 °C', () => {
    const { fit } = backend.fit(PLAIN_FLOOR, 31)
    // Supply and return both rise by 4.92 from 45 and 35, which keeps the drop at 10.
    expect(fit).toMatchObject({ supplyC: 49.92, returnC: 39.92 })
    expect(Math.abs(fit!.result.meanSurfaceAboveC - 31)).toBeLessThan(0.01)
  })

  test('leaves 35 to 60 °C only when the supply is free', () => {
    // With true as the third argument the fit may leave the range, so it yields the very supply
    // that the refusal must quote, with a decimal comma.
    const { supplyC } = backend.fit(PLAIN_FLOOR, 22.5, true).fit!
    expect(backend.fit(PLAIN_FLOOR, 22.5).issue).toBe(
      `Для средней поверхности 22,5 °C требуется подача ${String(supplyC).replace('.', ',')} °C вне диапазона 35–60 °C. Текущие температуры сохранены`,
    )
  })

  // Each row spoils one thing: a target that is no number, a return as warm as the supply, a
  // screed of 10 mm.
  test.each([
    [{}, Number.NaN, 'Не задана расчётная температура поверхности'],
    [{ returnC: 45 }, 31, SECTION_MESSAGES[9]],
    [{ screedMm: 10 }, 31, SECTION_MESSAGES[1]],
  ])('refuses %o at a target of %f', (change, targetC, issue) => {
    expect(backend.fit({ ...PLAIN_FLOOR, ...change }, targetC)).toEqual({ issue })
  })
})

describe('over a surface that follows the supply degree for degree', () => {
  // One real result serves as the body of each answer, and just its surface temperature is
  // replaced: at a supply of 45 it is 31, so the expected numbers can be worked out by hand.
  const { result } = module.calculate(PLAIN_FLOOR, 8)
  const following = (input: SectionInput) => ({
    result: { ...result!, meanSurfaceAboveC: input.supplyC - 14 },
  })

  // 45 + 0.125 = 45.125 becomes 45.13, and 45 - 0.125 = 44.875 becomes 44.88. Both sums are exact
  // in binary, so these are true halves, and the surface then misses its target by 0.005, inside
  // the tolerance.
  test.each([
    [0.125, 45.13],
    [-0.125, 44.88],
  ])('a shift of %f is rounded half up', (shift, supplyC) => {
    expect(checkSupplyShift(PLAIN_FLOOR, shift, following, 31 + shift).fit?.supplyC).toBe(supplyC)
  })

  // The supply becomes 45.02 and the surface 31.02, which is 0.02 from the target of 31 and so
  // twice the tolerance.
  test('a shift that misses the target is refused', () => {
    expect(checkSupplyShift(PLAIN_FLOOR, 0.02, following, 31).issue).toMatch('не достиг точности 0,01 °C')
  })

  // The stub ignores the supply it is given and stays at 31, so a target of 35 cannot be reached.
  test('the fit gives up when warmer water does not warm the floor', () => {
    expect(fitSurface(PLAIN_FLOOR, () => following(PLAIN_FLOOR), 35).issue).toBe(SECTION_MESSAGES[10])
  })
})

test('variants are tried from the widest spacing, the thinnest pipe and the largest drop', () => {
  const tried: string[] = []
  const fit = ({ spacingMm, pipeDiameterMm, pipeWallMm, supplyC, returnC }: SectionInput) => {
    tried.push(`${spacingMm} ${pipeDiameterMm}×${pipeWallMm} ${supplyC - returnC}`)
    return { issue: `Причина ${tried.length}.` }
  }
  // The supply is free, so the search goes through fit alone. Its made-up reasons are not among
  // the known limits, hence none outranks the first and the message ends with number 1.
  const { issue } = selectVariant(PLAIN_FLOOR, FREE_SELECTION, { fit, calculate: vi.fn() })
  expect(tried).toHaveLength(175)
  // The indices mark where each loop steps on: 7 drops to a pipe, 5 pipes to a spacing, 5
  // spacings, 175 in all. At 16 mm the 2.2 wall comes before the 2.0 one, as its bore is narrower.
  expect([0, 1, 7, 35, 174].map(index => tried[index])).toEqual([
    '400 16×2.2 15',
    '400 16×2.2 10',
    '400 16×2 15',
    '300 16×2.2 15',
    '100 20×2 1',
  ])
  expect(issue).toBe(`${NO_VARIANT}Причина 1.${KEPT}`)
})

test('the module chooses freely with one inverse calculation a geometry and one full check', () => {
  const { selected, result, stats } = module.select(PLAIN_FLOOR, FREE_SELECTION)
  expect(selected).toEqual({ pipeDiameterMm: 16, pipeWallMm: 2.2, spacingMm: 200, supplyC: 49, returnC: 39 })
  // Of 72 variants 11 needed a thermal fit, and just the chosen one was verified.
  expect(stats).toEqual({ variants: 72, thermalFits: 11, verifications: 1, meshBuilds: 11 })
  expect(heatPerArea(result!.heatAboveWm, 200)).toBeCloseTo(100, 1)
  expect(result!.profile).toHaveLength(172)
  expect(surfaceRipple(result!)).toBeLessThan(4)
})

test.each<[string, Partial<SectionInput>, SelectionRequest]>([
  ['a small load and a free spacing', {}, selecting({ loadWm2: 45 }, ['pipe'])],
  [
    'a strict ripple, where the loss decides the pipe',
    { spacingMm: 100 },
    selecting({ maxRippleC: 2, areaM2: 13 }, ['spacing']),
  ],
  [
    'heat rising from below',
    { airBelowC: 45, insulationMm: 10 },
    selecting({ maxRippleC: 2, areaM2: 6, loadWm2: 60 }, ['pipe', 'spacing']),
  ],
  [
    'the ground',
    { lowerBoundary: 'ground', outdoorC: -30 },
    selecting({ maxRippleC: 'unlimited', layout: 'serpentine' }),
  ],
  ['a fixed supply', { supplyC: 42 }, selecting({ loadWm2: 90, areaM2: 8 }, ['pipe', 'spacing', 'supply'])],
  ['a fixed drop', { returnC: 37.5 }, selecting({ areaM2: 10 }, ['pipe', 'delta'])],
])('the module chooses as the plain search does for %s', (_, change, selection) => {
  const floor = { ...PLAIN_FLOOR, ...change }
  const { selected } = searching.select(floor, selection)
  // Without this, two searches that both found nothing would count as agreeing.
  expect(selected).toBeDefined()
  expect(module.select(floor, selection).selected).toEqual(selected)
})

test('the module chooses as the built-in solver does', () => {
  // Here the built-in solver does its own calculation, so the case is kept small: pipe and spacing
  // are fixed, and only the drop is left to vary.
  const floor = { ...PLAIN_FLOOR, spacingMm: 50, screedMm: 30, insulationMm: 10 }
  const selection = selecting({ areaM2: 4, maxRippleC: 'unlimited' }, ['pipe', 'spacing'])
  const { selected } = BUILT_IN_BACKEND.select(floor, selection)
  expect(selected).toBeDefined()
  expect(module.select(floor, selection).selected).toEqual(selected)
})

test.each([
  ['spiral', 100, 10, 150],
  ['serpentine', 100, 10, 150],
  ['spiral', 10, 5, 400],
] as const)(
  'the module ends a %s at %i W/m² where the page reckons 25 kPa',
  (layout, loadWm2, dropC, spacingMm) => {
    const floor = { ...PLAIN_FLOOR, spacingMm, returnC: 45 - dropC }
    const select = (areaM2: number) =>
      module.select(floor, selecting({ areaM2, layout, loadWm2 }, ['pipe', 'spacing', 'delta']))
    // The area enters the pressure loss but not the section result, so the result found at 4 m²
    // serves for reckoning the loss at larger areas too.
    const { selected, result } = select(4)
    const lossAt = (areaM2: number) =>
      contourHydraulics(areaM2, heatPerArea(result!.pipeHeatWm, spacingMm), selected!, layout)!.pressurePa
    let areaM2 = 4
    // Grows the area by 0.05 % at a time and stops when one more step would pass 25,000 Pa. The
    // module must accept the last area and refuse the next, which pins its limit to within one
    // step.
    while (lossAt(areaM2 * 1.0005) <= 25_000) areaM2 *= 1.0005
    expect(select(areaM2).selected).toEqual(selected)
    expect(select(areaM2 * 1.0005).issue).toMatch('превышают 25 кПа')
  },
)

describe.each(BACKENDS)('a selection by %s says why it fails', (_, backend) => {
  // Leaves a single variant with a free supply, so the reason given can come from nowhere else.
  const oneVariant = ['pipe', 'spacing', 'delta'] as const
  // The first row lacks both load and area, and the load is reported. With a ripple of 2 and 40 m²
  // the drop of 10 fails on ripple, as the row with the same ripple and one variant shows, yet the
  // loss is named, because another drop got as far as that later check.
  test.each<[Partial<SectionInput>, SelectionRequest, string]>([
    [{}, selecting({ loadWm2: 0, areaM2: undefined }), `Введите положительную требуемую мощность P.${KEPT}`],
    [
      {},
      selecting({ areaM2: undefined }),
      `Введите положительную площадь контура для сравнения потерь давления.${KEPT}`,
    ],
    [{ screedMm: 15 }, selecting({}), `${NO_VARIANT}${SECTION_MESSAGES[1]}${KEPT}`],
    [{}, selecting({ maxRippleC: 2 }, [...oneVariant]), `${NO_VARIANT}Температурная гребёнка превышает`],
    [{}, selecting({ areaM2: 0.1 }, [...oneVariant]), `${NO_VARIANT}Не удалось рассчитать гидравлику`],
    [
      {},
      selecting({ areaM2: 40 }, [...oneVariant]),
      `${NO_VARIANT}Потери давления в трубе контура превышают 25 кПа`,
    ],
    [
      {},
      selecting({ maxRippleC: 2, areaM2: 40 }, ['pipe', 'spacing']),
      `${NO_VARIANT}Потери давления в трубе контура превышают 25 кПа`,
    ],
    [{}, selecting({}, [...oneVariant, 'supply']), `${NO_VARIANT}При фиксированной подаче`],
  ])('case %#', (change, selection, issue) => {
    const outcome = backend.select({ ...PLAIN_FLOOR, ...change }, selection)
    // Some of the expected texts are just the beginning of a message, so containment is tested
    // rather than equality.
    expect(outcome.issue).toContain(issue)
    expect(outcome.selected).toBeUndefined()
  })
})
