/*
 * Mirrors a list of primitives into a three.js group. `sync` removes what has departed and, for
 * each new or changed primitive, reuses its object or builds another, then applies place, tags,
 * layer and materials. Geometries and materials come from pools keyed by content, so removing an
 * object disposes nothing; `#freeUnused` later drops what no entry holds. Clipping planes sit on
 * the pooled materials, which is how they reach old and new objects alike.
 */
import { toRadians } from '@marlox/ventilation-core'
import {
  type BufferGeometry,
  EdgesGeometry,
  type Group,
  LineSegments,
  type Material,
  Mesh,
  type Plane,
} from 'three'
import { modelToScene } from '../axes.ts'
import { differences } from '../primitives/differences.ts'
import type { ScenePrimitive } from '../primitives/primitive.ts'
import { stretchBetween } from './lines.ts'
import { type ObjectTags, putOnLayer } from './object-tree.ts'
import { edgeLook, type Look, materialKey, surfaceLook } from './primitive-look.ts'
import { createShape, geometryKey, shapeKey } from './primitive-shape.ts'
import { ResourcePool } from './resource-pool.ts'

/**
 * The keys describe the primitive for which the object was built; `canShow` compares them with
 * those of a changed one.
 */
interface Entry {
  object: Mesh<BufferGeometry, Material>
  edges?: LineSegments<BufferGeometry, Material>
  geometryKey: string
  materialKey: string
}

/** Faces that meet at less than this have no line between them. */
const CREASE_DEG = 1

/** Keeps one scene object for each primitive of a list, and touches only those that differ from the last list. */
export class ScenePrimitiveSync {
  readonly group: Group
  readonly #layerOf: (objectId: string) => number
  readonly #objects = new Map<string, Entry>()
  readonly #geometries = new ResourcePool<BufferGeometry>()
  readonly #materials = new ResourcePool<Material>()
  #clippingPlanes: Plane[] = []
  /**
   * Kept by reference, so callers have to pass a new list instead of altering the last one, which
   * would then be compared with itself.
   */
  #shown: readonly ScenePrimitive[] = []

  constructor(group: Group, layerOf: (objectId: string) => number = () => 0) {
    this.group = group
    this.#layerOf = layerOf
  }

  sync(primitives: readonly ScenePrimitive[]): void {
    const { arrived, departedIds } = differences(this.#shown, primitives)
    this.#shown = primitives
    // While only colours change, the materials stay: the next hover wants them again.
    let orphans = departedIds.length > 0
    for (const id of departedIds) this.#remove(id)
    for (const primitive of arrived) {
      const old = this.#objects.get(primitive.id)
      // An id still in the map belongs to a changed primitive. It keeps its object if form and
      // material family are the same, and only gets new looks and a new place.
      const entry = old && canShow(old, primitive) ? old : this.#createObject(primitive)
      this.#apply(entry, primitive)
      // A duct that only became longer gets a new object but the same unit cylinder and family, so
      // no search for unused resources is needed.
      if (old && old !== entry)
        orphans ||= old.object.geometry !== entry.object.geometry || old.materialKey !== entry.materialKey
    }
    if (orphans) this.#freeUnused()
  }

  dispose(): void {
    // An empty list removes every object, and the search for unused resources then empties both
    // pools.
    this.sync([])
  }

  setClippingPlanes(planes: readonly Plane[]): void {
    this.#clippingPlanes = [...planes]
    for (const material of this.#materials.values()) this.#applyClipping(material)
  }

  #remove(id: string): void {
    this.#objects.get(id)?.object.removeFromParent()
    this.#objects.delete(id)
  }

  #createObject(primitive: ScenePrimitive): Entry {
    // Takes the old object out of the group before its id passes to the new one.
    this.#remove(primitive.id)
    const key = shapeKey(primitive)
    const shape = this.#geometries.get(key, () => createShape(primitive))
    const entry: Entry = {
      object: new Mesh(shape, this.#material(primitive, surfaceLook(primitive))),
      geometryKey: geometryKey(primitive),
      materialKey: materialKey(primitive),
    }
    if (primitive.kind === 'mesh' && primitive.edgeColor) {
      // The prefix keeps the creases apart from the faces, which share this pool and the rest of
      // the key.
      const creases = this.#geometries.get(`edges:${key}`, () => new EdgesGeometry(shape, CREASE_DEG))
      entry.edges = new LineSegments(creases, this.#material(primitive, edgeLook(primitive)))
      entry.edges.name = 'cad-mesh-edges'
      entry.object.add(entry.edges)
    }
    // three.js no longer derives the matrix from position, rotation and scale, so whatever moves
    // the object must call `updateMatrix`, as `place` does.
    entry.object.matrixAutoUpdate = false
    this.group.add(entry.object)
    this.#objects.set(primitive.id, entry)
    return entry
  }

  #apply({ object, edges }: Entry, primitive: ScenePrimitive): void {
    place(object, primitive)
    object.userData = {
      objectId: primitive.objectId ?? primitive.id,
      objectType: primitive.objectType ?? primitive.kind,
      ignoreClipping: primitive.ignoreClipping ?? false,
    } satisfies ObjectTags
    // Needs the tags set above, and runs after the edges were added, so that they land on the same
    // layer.
    putOnLayer(object, this.#layerOf(object.userData.objectId))
    object.renderOrder = primitive.renderOrder ?? 0
    object.material = this.#material(primitive, surfaceLook(primitive))
    if (!edges) return
    edges.renderOrder = object.renderOrder + 1
    edges.material = this.#material(primitive, edgeLook(primitive))
  }

  #material({ ignoreClipping }: ScenePrimitive, look: Look): Material {
    // Runs only for a key not yet in the pool. `ignoreClipping` is part of that key, so objects
    // sharing a material agree on it; it must be stored before `#applyClipping` reads it.
    return this.#materials.get(look.key, () => {
      const material = look.create()
      material.userData = { ignoreClipping }
      this.#applyClipping(material)
      return material
    })
  }

  #applyClipping(material: Material): void {
    material.clippingPlanes = material.userData.ignoreClipping ? null : this.#clippingPlanes
  }

  #freeUnused(): void {
    // Gathered from the live entries instead of counted per use, so it must run after every change
    // of the sync is applied.
    const used = new Set<object>()
    for (const { object, edges } of this.#objects.values()) {
      used.add(object.geometry).add(object.material)
      if (edges) used.add(edges.geometry).add(edges.material)
    }
    this.#geometries.freeAllBut(used)
    this.#materials.freeAllBut(used)
  }
}

function canShow(entry: Entry, primitive: ScenePrimitive): boolean {
  return entry.geometryKey === geometryKey(primitive) && entry.materialKey === materialKey(primitive)
}

function place(object: Mesh, { kind, start, end, position, rotationDeg = 0 }: ScenePrimitive): void {
  if (kind === 'cylinder' && start && end) {
    stretchBetween(object, modelToScene(start), modelToScene(end))
  } else if (position) {
    object.position.copy(modelToScene(position))
    // A three.js plane stands upright, facing z; a quarter turn back about x lays it flat, facing
    // up.
    if (kind === 'plane') object.rotation.x = -Math.PI / 2
    else object.rotation.y = toRadians(rotationDeg)
  }
  object.updateMatrix()
  // A pick may come before the next picture does this.
  object.updateMatrixWorld()
}
