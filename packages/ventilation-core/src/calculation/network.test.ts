import { describe, expect, it } from 'vitest'
import { createDefaultProject, DEFAULT_SCENARIO } from '../document/default-project.ts'
import type { DuctSection } from '../document/duct-section.ts'
import type { CalculationScenario, DuctSegment, NetworkNode, ProjectFile } from '../document/types.ts'
import { at, duct, node, projectWith } from '../testing/projects.ts'
import { segmentHydraulics } from './hydraulics.ts'
import { calculateProject } from './network.ts'
import { handleCalculationRequest } from './run.ts'
import { formatSectionLabel, selectSection } from './sections.ts'

const source = node('a', at(0, 0), { kind: 'source' })
const terminal = (id: string, x: number, more?: Partial<NetworkNode>) =>
  node(id, at(x, 0), { kind: 'supply', airflowLps: 100, ...more })

/** The diagnostics but for the one that is always there. */
function findings(project: ProjectFile): string[] {
  return calculateProject(project)
    .diagnostics.filter(({ code }) => code !== 'DEMO_CATALOG')
    .map(({ level, code, objectId = '' }) => `${level} ${code} ${objectId}`.trim())
}

describe('the default project', () => {
  const result = calculateProject(createDefaultProject())

  it('gives the worked figures', () => {
    expect(result.totalFlowM3s).toBeCloseTo(0.54, 12)
    expect(result.requiredPressurePa).toBeCloseTo(90.56, 2)
    expect(result.segmentResults.map(({ selectedSection }) => selectedSection.diameterMm)).toEqual([
      400, 315, 250, 200, 250,
    ])
    expect(result).toMatchObject({ converged: true, iterations: 1, scenarioId: 'scenario-main' })
    expect(result.diagnostics).toMatchObject([
      { level: 'warning', code: 'FRICTION', message: 's3: удельные потери 1.31 Па/м.', objectId: 's3' },
      { code: 'DEMO_CATALOG' },
    ])
  })

  it('takes no air from a junction that was a terminal', () => {
    const nodes = createDefaultProject().nodes.map(node =>
      node.id === 'n4' ? { ...node, kind: 'junction' as const } : node,
    )
    const { totalFlowM3s, segmentResults } = calculateProject(projectWith({ nodes }))
    expect(totalFlowM3s).toBeCloseTo(0.4, 12)
    expect(segmentResults[0]!.flowM3s).toBeCloseTo(0.4, 12)
  })

  it('lists its ducts by section, and its two tees', () => {
    expect(result.bom.map(({ name, quantity, unit }) => `${name} ${quantity} ${unit}`)).toEqual([
      'Воздуховод Ø400 4 m',
      'Воздуховод Ø315 5 m',
      'Воздуховод Ø250 8 m',
      'Воздуховод Ø200 4 m',
      'Тройник 2 pcs',
    ])
  })

  it('says what each fan was chosen for', () => {
    expect(result.assumptions).toHaveLength(5)
    expect(result.assumptions.at(-1)).toMatch(/^Каждый вентилятор подобран на расход своей сети/)
  })
})

describe('sizing', () => {
  const rectangular: Partial<DuctSegment> = { section: { shape: 'rectangular', widthMm: 300, heightMm: 200 } }
  const STANDARD = 'Ограничение скорости + стандартный ряд'
  const RECTANGULAR = 'Скорость, отношение сторон и стандартный ряд'

  it.each<[string, number, Partial<DuctSegment>, Partial<CalculationScenario>, string, string]>([
    ['no flow', 0, {}, {}, 'Ø100', STANDARD],
    ['a limit of 6 m/s held to 5', 0.28, {}, { profile: 'custom' }, 'Ø315', STANDARD],
    ['the whole limit, to save material', 0.28, {}, { profile: 'material' }, 'Ø250', STANDARD],
    ['more than the row has', 7, {}, {}, 'Ø1250', 'Предельный габарит каталога'],
    ['an exact diameter', 0.28, {}, { sectionMode: 'continuous' }, 'Ø268', 'Ограничение скорости'],
    ['the least exact diameter', 0.001, {}, { sectionMode: 'continuous' }, 'Ø80', 'Ограничение скорости'],
    [
      'a limit of 0 as 0.5 m/s',
      0.1,
      {},
      { sectionMode: 'continuous', maxVelocityMs: 0 },
      'Ø505',
      'Ограничение скорости',
    ],
    ['the narrowest rectangle', 0.5, rectangular, {}, '200×500', RECTANGULAR],
    ['a sum that just fills a rectangle', 0.1 + 0.2, rectangular, {}, '150×400', RECTANGULAR],
    ['a square', 0.5, rectangular, { maxAspectRatio: 1 }, '400×400', RECTANGULAR],
    ['the largest rectangle', 9, rectangular, {}, '1200×1200', RECTANGULAR],
    ['an exact square', 0.5, rectangular, { sectionMode: 'continuous' }, '317×317', 'Ограничение скорости'],
    ['a fixed duct', 5, { sizeMode: 'fixed' }, {}, 'Ø250', 'Фиксировано пользователем'],
    ['a verification', 5, rectangular, { mode: 'verification' }, '300×200', 'Фиксировано пользователем'],
  ])('for %s', (_, flowM3s, segment, scenario, label, expectedReason) => {
    const { section, reason } = selectSection(flowM3s, duct('a-b', segment), {
      ...DEFAULT_SCENARIO,
      ...scenario,
    })
    expect([formatSectionLabel(section), reason]).toEqual([label, expectedReason])
  })
})

describe('losses', () => {
  it('follow Poiseuille in laminar flow', () => {
    const { velocity, pressureLoss } = segmentHydraulics(0.001, { shape: 'round', diameterMm: 100 }, 10, 0.1)
    expect(pressureLoss).toBeCloseTo((32 * 1.81e-5 * 10 * velocity) / 0.1 ** 2, 10)
  })

  it('are within 1 % of Colebrook in a rectangular duct, with ζ on top', () => {
    const section: DuctSection = { shape: 'rectangular', widthMm: 300, heightMm: 200 }
    const reynolds = (1.2 * 5 * 0.24) / 1.81e-5
    let root = 7
    for (let step = 0; step < 50; step++)
      root = -2 * Math.log10(0.0001 / 0.24 / 3.7 + (2.51 * root) / reynolds)
    const { frictionPaM, pressureLoss } = segmentHydraulics(0.3, section, 10, 0.1, 2)
    expect(frictionPaM / (15 / root ** 2 / 0.24)).toBeCloseTo(1, 2)
    expect(pressureLoss).toBeCloseTo(10 * frictionPaM + 2 * 15, 9)
  })

  it('take in the components and the diffuser of a duct', () => {
    const plain = { nodes: [source, terminal('b', 5)], segments: [duct('a-b')] }
    const [bare] = calculateProject(projectWith(plain)).segmentResults
    const filter = { id: 'f', name: 'Фильтр', segmentId: 'a-b', pressureLossPa: 80 }
    const result = calculateProject(
      projectWith({
        ...plain,
        nodes: [source, terminal('b', 5, { hasDiffuser: true, diffuserResistanceK: 1.5 })],
        inlineComponents: [
          filter,
          { ...filter, id: 'g', pressureLossPa: 15 },
        ] as ProjectFile['inlineComponents'],
      }),
    )
    const lossPa = bare!.pressureLossPa + 80 + 15 + 1.5 * 0.6 * bare!.velocityMs ** 2
    expect(result.segmentResults[0]!.pressureLossPa).toBeCloseTo(lossPa, 9)
    expect(result.requiredPressurePa).toBeCloseTo(lossPa + 80, 9)
    expect(result.assumptions[2]).toMatch(/^Потери диффузоров/)
  })
})

describe('diagnostics', () => {
  const fixed = (diameterMm: number) =>
    duct('a-b', { sizeMode: 'fixed', section: { shape: 'round', diameterMm } })
  const diffuser = (diffuserResistanceK?: number) =>
    terminal('b', 5, { hasDiffuser: true, diffuserResistanceK })

  it.each<[string, NetworkNode[], DuctSegment[], string[]]>([
    ['no source', [node('a', at(0, 0)), terminal('b', 5)], [duct('a-b')], ['error NO_SOURCE a']],
    [
      'parts that are cut off',
      [source, terminal('b', 1), node('c', at(2, 2)), terminal('d', 9), node('e', at(5, 5))],
      [duct('c-d')],
      ['error DISCONNECTED b', 'error DISCONNECTED d', 'warning NO_FLOW a'],
    ],
    [
      'a second source',
      [source, node('b', at(5, 0)), node('c', at(5, 5), { kind: 'source' }), terminal('d', 9)],
      [duct('a-b'), duct('b-c'), duct('b-d')],
      ['warning EXTRA_SOURCE c'],
    ],
    [
      'branches without air',
      [
        source,
        node('b', at(5, 0)),
        terminal('c', 9),
        node('d', at(5, 5)),
        terminal('e', 5, { airflowLps: 0 }),
      ],
      [duct('a-b'), duct('b-c'), duct('b-d'), duct('b-e')],
      ['warning NO_FLOW d', 'warning NO_FLOW e'],
    ],
    [
      'supply and exhaust on one fan',
      [
        source,
        node('b', at(5, 0)),
        terminal('c', 9),
        node('d', at(5, 5), { kind: 'exhaust', airflowLps: 50 }),
      ],
      [duct('a-b'), duct('b-c'), duct('b-d')],
      ['warning MIXED_TERMINALS d'],
    ],
    [
      'a duct that runs back within another, but of none beside one',
      [
        source,
        node('b', at(5, 0)),
        terminal('c', 2),
        node('d', at(5, 0.1), { kind: 'supply', airflowLps: 5 }),
      ],
      [duct('a-b'), duct('b-c'), duct('b-d')],
      ['warning FOLDED_DUCT b-c'],
    ],
    ['a fixed duct between 5 and 6 m/s', [source, terminal('b', 5)], [fixed(150)], []],
    [
      'a fixed duct that is too fast',
      [source, terminal('b', 5)],
      [fixed(100)],
      ['error FIXED_VELOCITY a-b', 'error FRICTION a-b', 'warning VELOCITY_NOTICE'],
    ],
    [
      'an automatic duct that no size makes slow enough',
      [source, terminal('b', 5, { airflowLps: 8000 })],
      [duct('a-b', { id: '01234567-89ab' })],
      ['warning VELOCITY_LIMIT 01234567-89ab', 'error FAN_RANGE'],
    ],
    [
      'a terminal with two ducts',
      [source, diffuser(-1), terminal('c', 9)],
      [duct('a-b'), duct('b-c')],
      ['error TERMINAL_MULTIPLE_CONNECTION b'],
    ],
    ['a diffuser without ζ', [source, diffuser()], [duct('a-b')], ['warning DIFFUSER_K_MISSING b']],
    [
      'a negative ζ',
      [source, diffuser(-1)],
      [duct('a-b')],
      ['warning DIFFUSER_K_NEGATIVE b', 'warning DIFFUSER_K_MISSING b'],
    ],
    [
      'a flow that no fan moves',
      [source, terminal('b', 5, { airflowLps: 5000 })],
      [duct('a-b')],
      ['error FAN_RANGE'],
    ],
    ['a pressure that no fan gives', [source, diffuser(200)], [duct('a-b')], ['error FAN_RANGE']],
  ])('tell of %s', (_, nodes, segments, expected) => {
    const project = projectWith({ nodes, segments }, { maxFrictionPaM: 5 })
    expect(findings(project)).toEqual(expected)
    expect(calculateProject(project).converged).toBe(!expected.some(line => line.startsWith('error')))
  })

  it('count the points of a part that is cut off', () => {
    const nodes = [source, terminal('b', 1), node('c', at(2, 2)), node('d', at(3, 3))]
    const [one, two] = calculateProject(projectWith({ nodes, segments: [duct('c-d')] })).diagnostics
    expect(one!.message).toContain('сети: 1 точка.')
    expect(two!.message).toContain('сети: 2 точки.')
  })

  it('say that a ring is not solved, and point at the duct that closes it', () => {
    const nodes = [source, node('b', at(4, 0)), node('c', at(4, 4)), terminal('d', 9)]
    const segments = ['a-b', 'a-c', 'b-c', 'c-d'].map(id => duct(id))
    const project = projectWith({ nodes, segments }, { maxFrictionPaM: 5 })
    const result = calculateProject(project)
    expect(result.segmentResults.map(({ flowM3s }) => flowM3s)).toEqual([0, 0.1, 0, 0.1])
    expect(result).toMatchObject({ converged: true, iterations: 1 })
    expect(findings(project)).toEqual(['warning LOOP_SOLVER b-c'])
  })

  it('find nothing wrong with an empty network', () => {
    const result = calculateProject(projectWith({ nodes: [], segments: [] }))
    expect(result).toMatchObject({
      converged: true,
      iterations: 0,
      totalFlowM3s: 0,
      requiredPressurePa: 80,
      bom: [],
    })
    expect(result.fanResults).toHaveLength(1)
  })
})

describe("the worker's answer", () => {
  it('echoes the revision and leaves the request as it was', () => {
    const project = createDefaultProject()
    const before = structuredClone(project)
    expect(handleCalculationRequest({ project, calculationRevision: 7 })).toMatchObject({
      ok: true,
      calculationRevision: 7,
      clashes: [],
    })
    expect(project).toEqual(before)
  })

  it.each([
    [{ scenarios: [] }, 'В проекте нет расчётного сценария'],
    [{ nodes: [source], segments: [duct('a-b')] }, 'У участка a-b отсутствует узел'],
    [
      { nodes: [source, terminal('b', 1e308)], segments: [duct('a-b')] },
      'Числа проекта слишком велики для расчёта',
    ],
  ])('is a failure for a document that cannot be calculated', (fields, error) => {
    const reply = handleCalculationRequest({ project: projectWith(fields), calculationRevision: 2 })
    expect(reply).toEqual({ ok: false, calculationRevision: 2, error })
  })
})
