import * as fc from 'fast-check'
import { expect, it } from 'vitest'
import type { DuctSegment, InlineComponent } from '../document/types.ts'
import { at, duct, node, projectWith } from '../testing/projects.ts'
import { calculateProject } from './network.ts'

/** The first one has a slot for its fan. */
const SYSTEM_IDS = ['sys-p1', 'sys-v1', 'sys-p2']

const branch = fc.record({
  system: fc.nat(2),
  from: fc.nat(),
  isDrawnBack: fc.boolean(),
  filterPa: fc.constantFrom(0, 60),
  airflowLps: fc.integer({ min: 10, max: 200 }),
  diffuserResistanceK: fc.constantFrom(0.5, 20),
})

it('is the air of one system against its worst path, as walks back from its terminals find it', async () => {
  await fc.assert(
    fc.property(fc.array(branch, { minLength: 1, maxLength: 25 }), branches => {
      const nodes = SYSTEM_IDS.map((systemId, storey) =>
        node(systemId, at(0, 0, storey * 4), { systemId, kind: 'source' }),
      )
      const segments: DuctSegment[] = []
      const filters: Partial<InlineComponent>[] = []
      const before = new Map<string, string>()
      branches.forEach(({ system, from, isDrawnBack, filterPa, ...terminal }, index) => {
        const systemId = SYSTEM_IDS[system]!
        const id = `n${index}`
        const drawn = nodes.filter(node => node.systemId === systemId)
        const parent = drawn[from % drawn.length]!
        // What a branch leaves from is no terminal any more, though it keeps its airflow.
        if (parent.kind !== 'source') parent.kind = 'junction'
        before.set(id, parent.id)
        const kind = system === 1 ? 'exhaust' : 'supply'
        const place = at(index + 1, index ** 2, system * 4)
        nodes.push(node(id, place, { systemId, kind, hasDiffuser: true, ...terminal }))
        const [startNodeId, endNodeId] = isDrawnBack ? [id, parent.id] : [parent.id, id]
        segments.push(duct(id, { systemId, startNodeId, endNodeId }))
        filters.push({ id: `filter-${id}`, segmentId: id, pressureLossPa: filterPa })
      })
      const inlineComponents = filters as InlineComponent[]
      const result = calculateProject(projectWith({ nodes, segments, inlineComponents }))

      const lossesPa = new Map(result.segmentResults.map(duct => [duct.segmentId, duct.pressureLossPa]))
      const wayPa = (id: string): number => (before.has(id) ? lossesPa.get(id)! + wayPa(before.get(id)!) : 0)
      const terminals = nodes.filter(({ kind }) => kind === 'supply' || kind === 'exhaust')
      const worstPa = Math.max(...terminals.map(({ id }) => wayPa(id)))
      expect(result.requiredPressurePa).toBeCloseTo(worstPa + 80, 6)
      const flowsLps = SYSTEM_IDS.map(systemId =>
        terminals.reduce((sum, node) => sum + (node.systemId === systemId ? node.airflowLps! : 0), 0),
      )
      expect(result.fanResults.map(fan => Math.round(fan.flowM3s * 1000))).toEqual(flowsLps.filter(Boolean))
    }),
  )
})
