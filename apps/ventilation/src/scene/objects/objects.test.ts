/*
 * Tests the two classes that turn lists into three.js objects, without a renderer: results are
 * read from the groups, from bounds in model coordinates and from `dispose` events. A typical test
 * syncs one list, holds on to the objects, syncs another list and compares. `watchFreeing` has to
 * be called before the sync that frees something, since it hears only later events.
 */
import { Box3, type BufferGeometry, Group, type Mesh, type MeshBasicMaterial, Plane, Texture } from 'three'
import { describe, expect, it } from 'vitest'
import { sceneToModel } from '../axes.ts'
import type { ScenePrimitive } from '../primitives/primitive.ts'
import { ScenePrimitiveSync } from './primitive-sync.ts'
import { UnderlayLayer, type UnderlayView } from './underlay-layer.ts'

const meshesOf = (group: Group) => [...group.children] as Mesh<BufferGeometry, MeshBasicMaterial>[]

/** Gives the list to which each resource adds itself when it is freed. */
function watchFreeing(
  ...resources: { addEventListener(type: 'dispose', listener: () => void): void }[]
): unknown[] {
  // The list is live: it fills after it was returned, in the order of freeing, and a resource
  // disposed twice would appear twice.
  const freed: unknown[] = []
  for (const resource of resources) resource.addEventListener('dispose', () => freed.push(resource))
  return freed
}

/** West, south, east and north. */
function planBounds(mesh: Mesh): number[] {
  // `true` measures every vertex; the turned bounding box alone could come out too large.
  const { min, max } = new Box3().setFromObject(mesh, true)
  const [a, b] = [sceneToModel(min), sceneToModel(max)]
  // Scene z is minus north, so the box's minimum holds the northern edge and its maximum the
  // southern one. Adding 0 turns -0 into 0, which `toEqual` tells apart.
  return [a.x, b.y, b.x, a.y].map(value => Math.round(value * 1000) / 1000 + 0)
}

describe('the primitives in the scene', () => {
  const duct = (id: string, changes?: Partial<ScenePrimitive>): ScenePrimitive => ({
    id,
    kind: 'cylinder',
    start: { x: 1, y: 2, z: 3 },
    end: { x: 1, y: 6, z: 3 },
    radius: 0.1,
    color: '#111111',
    ...changes,
  })
  const synced = (...primitives: ScenePrimitive[]) => {
    const sync = new ScenePrimitiveSync(new Group())
    sync.sync(primitives)
    return sync
  }

  it('keeps an object when its colour or place changes, and leaves its equals as they were', () => {
    const sync = synced(duct('a'), duct('b'))
    const [a, b] = meshesOf(sync.group)
    // As long as before, 4 m, so the form is unchanged and the object can simply be moved.
    const shifted = { start: { x: 0, y: 0, z: 0 }, end: { x: 4, y: 0, z: 0 } }
    sync.sync([duct('a', { color: '#0b63f6', ...shifted }), duct('b')])
    expect(meshesOf(sync.group).map(({ id }) => id)).toEqual([a!.id, b!.id])
    expect([a!.material.color.getHexString(), b!.material.color.getHexString()]).toEqual(['0b63f6', '111111'])
    expect([planBounds(a!), planBounds(b!)]).toEqual([
      [0, -0.1, 4, 0.1],
      [0.9, 2, 1.1, 6],
    ])
  })

  // Each change alters either the shape or the material family, and neither can be changed on an
  // existing object.
  it.each<Partial<ScenePrimitive>>([{ radius: 0.2 }, { material: 'basic' }, { ignoreClipping: true }])(
    'replaces an object for %o',
    change => {
      const sync = synced(duct('a'))
      const [before] = meshesOf(sync.group)
      sync.sync([duct('a', change)])
      expect(meshesOf(sync.group).map(mesh => mesh === before)).toEqual([false])
    },
  )

  it('frees a shape and a material with the last object that uses them', () => {
    const sync = synced(duct('a'), duct('b'))
    const { geometry, material } = meshesOf(sync.group)[0]!
    const freed = watchFreeing(geometry, material)
    // Duct b still uses both resources, so nothing may be freed yet. Only when c, with another
    // radius and colour, takes its place are they left without a user.
    sync.sync([duct('b')])
    expect(freed).toEqual([])
    sync.sync([duct('c', { radius: 0.3, color: '#222222' })])
    expect([freed.length, sync.group.children.length]).toEqual([2, 1])
  })

  it('cuts old and new objects alike, except those that ignore the section planes', () => {
    const sync = synced(duct('old'))
    sync.setClippingPlanes([new Plane()])
    sync.sync([duct('old'), duct('new', { color: '#222222' }), duct('sketch', { ignoreClipping: true })])
    // The sketch's material has null for its planes, which the optional chaining turns into
    // undefined.
    expect(meshesOf(sync.group).map(({ material }) => material.clippingPlanes?.length)).toEqual([
      1,
      1,
      undefined,
    ])
  })
})

describe('the underlays in the scene', () => {
  const plan: UnderlayView = {
    id: 'plan',
    source: 'first',
    position: { x: 1, y: 1, z: 0 },
    width: 10,
    height: 7,
    rotationDeg: 90,
    opacity: 0.45,
    selected: false,
    hovered: false,
  }
  const layerWithPlan = () => {
    const arrivals: ((texture: Texture) => void)[] = []
    // The loader only stores its callbacks, so a test decides when and in which order the pictures
    // arrive.
    const layer = new UnderlayLayer(new Group(), (_, onLoad) => arrivals.push(onLoad))
    layer.sync([plan])
    return { layer, arrivals }
  }

  it('turns a plan about its lower left corner, and frames it while it is selected', () => {
    const { layer } = layerWithPlan()
    // Turned by 90° about (1, 1), the width of 10 runs north to y = 11 and the height of 7 runs
    // west to x = -6.
    expect(planBounds(meshesOf(layer.group)[0]!)).toEqual([-6, 1, 1, 11])
    layer.sync([{ ...plan, selected: true }])
    // The frame is the second child, added after the plan itself.
    const freed = watchFreeing(meshesOf(layer.group)[1]!.geometry)
    layer.sync([plan])
    expect([freed.length, layer.group.children.length]).toEqual([1, 1])
  })

  it('keeps its picture when it gets another size', () => {
    const { layer, arrivals } = layerWithPlan()
    const picture = new Texture()
    arrivals[0]!(picture)
    layer.sync([{ ...plan, selected: true }])
    const shapes = meshesOf(layer.group).map(({ geometry }) => geometry)
    const freed = watchFreeing(picture, ...shapes)
    layer.sync([{ ...plan, selected: true, width: 5 }])
    const [resized] = meshesOf(layer.group)
    expect(planBounds(resized!)).toEqual([-6, 1, 1, 6])
    expect(resized!.material.map).toBe(picture)
    // Exactly the old plane and the old frame, in this order; the picture is not among them.
    expect(freed).toEqual(shapes)
  })

  it('shows the picture that belongs to it, and frees one that comes too late', () => {
    const { layer, arrivals } = layerWithPlan()
    const [late, current] = [new Texture(), new Texture()]
    const freed = watchFreeing(late, current)
    // Another source makes a new entry and so a second load, while the first is still under way.
    layer.sync([{ ...plan, source: 'second' }])
    arrivals[1]!(current)
    arrivals[0]!(late)
    expect(meshesOf(layer.group)[0]!.material.map).toBe(current)
    expect(freed).toEqual([late])
    layer.dispose()
    expect(freed).toEqual([late, current])
  })
})
