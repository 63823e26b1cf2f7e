import { expect, it } from 'vitest'
import { toRadians } from '../numbers.ts'
import { at, duct, node, projectWith } from '../testing/projects.ts'
import { detectFittings } from './fittings.ts'
import { calculateProject } from './network.ts'

/** Ducts that leave the node "o" in the given directions; the first may have a diameter of its own. */
function star(directionsDeg: number[], firstDiameterMm = 250) {
  const ends = directionsDeg.map((degrees, index) =>
    node(`e${index}`, at(3 * Math.cos(toRadians(degrees)), 3 * Math.sin(toRadians(degrees)))),
  )
  const segments = ends.map(({ id }, index) =>
    duct(`o-${id}`, { section: { shape: 'round', diameterMm: index === 0 ? firstDiameterMm : 250 } }),
  )
  return { nodes: [node('o', at(0, 0), { kind: 'source' }), ...ends], segments }
}

it.each<[number[], number, number, object[]]>([
  [[0, 180], 250, 5, []],
  [[0, 176], 250, 5, []],
  [[37, 217], 250, 0, []],
  [[0, 180], 200, 5, [{ kind: 'transition' }]],
  [[0, 174], 250, 5, [{ kind: 'elbow', angleDeg: expect.closeTo(6, 6) }]],
  [[0, 179], 250, 0, [{ kind: 'elbow' }]],
  [
    [0, 90],
    200,
    5,
    [{ id: 'fitting-o', kind: 'elbow', angleDeg: 90, connectedSegmentIds: ['o-e0', 'o-e1'] }],
  ],
  [[90, 0, 180], 250, 5, [{ kind: 'tee' }]],
  [[0, 120, 240], 250, 5, [{ kind: 'wye' }]],
  [[0, 30, 120, 240], 250, 5, [{ kind: 'cross' }]],
  [[0, 30, 60, 120, 240], 250, 5, [{ kind: 'custom', warning: expect.stringContaining('заказной детали') }]],
])(
  'finds the fitting of ducts at %j°, the first Ø%i, straight within %i°',
  (directions, diameterMm, microAngleDeg, expected) => {
    const { nodes, segments } = star(directions, diameterMm)
    expect(detectFittings(nodes, segments, microAngleDeg)).toMatchObject(expected)
  },
)

it('gathers the bill by section and insulation, by calculated sections and by ζ', () => {
  const diffuser = (id: string, y: number, diffuserResistanceK: number) =>
    node(id, at(20, y), { kind: 'supply', hasDiffuser: true, diffuserResistanceK })
  const { bom } = calculateProject(
    projectWith({
      nodes: [
        node('a', at(0, 0), { kind: 'source' }),
        node('b', at(2.125, 0)),
        node('c', at(4.125, 0)),
        node('d', at(5.125, 0), { kind: 'supply', airflowLps: 100 }),
        diffuser('x', 1, 1.5),
        diffuser('y', 2, 1.5004),
        diffuser('z', 3, 0.0004),
      ],
      segments: [duct('a-b', { insulationMm: 50 }), duct('b-c'), duct('c-d', { sizeMode: 'fixed' })],
    }),
  )
  expect(bom.map(({ id, name, quantity, note }) => [id, name, quantity, note])).toEqual([
    ['duct-Ø160-50', 'Воздуховод Ø160', 2.13, 'изоляция 50 мм'],
    ['duct-Ø160-0', 'Воздуховод Ø160', 2, undefined],
    ['duct-Ø250-0', 'Воздуховод Ø250', 1, undefined],
    ['fitting-transition', 'Переход', 1, undefined],
    ['diffuser-1.500', 'Диффузор, ζ=1.500', 2, undefined],
    [
      'diffuser-0.000',
      'Диффузор, ζ не задан',
      1,
      'Коэффициент сопротивления не задан; потеря принята нулевой.',
    ],
  ])
})
