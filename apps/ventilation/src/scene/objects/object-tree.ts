/*
 * Works on whole trees of scene objects: frees their resources, empties groups, sets layers and
 * hides walls for a while. Freeing records each resource in a set, so that one shared by several
 * objects is disposed once; `clearGroup` carries one set across all children.
 */
import type { BufferGeometry, Group, Material, Object3D, Texture } from 'three'

/** What picking reads from a scene object. */
export interface ObjectTags {
  objectId: string
  objectType: string
  ignoreClipping: boolean
}

interface Drawable {
  geometry?: BufferGeometry
  material?: Material | Material[]
}

function materialsOf(object: Object3D): (Material & { map?: Texture | null })[] {
  // An object without a material, such as a group, gives an empty list.
  return [(object as Drawable).material ?? []].flat()
}

/** Frees what an object and its descendants hold on the graphics card; what is in `freed` is left out. */
export function disposeObjectTree(root: Object3D, freed = new Set<object>()): void {
  const objects: Object3D[] = []
  root.traverse(object => objects.push(object))
  const geometries = objects.map(object => (object as Drawable).geometry)
  const materials = objects.flatMap(materialsOf)
  for (const resource of [...geometries, ...materials.map(({ map }) => map), ...materials]) {
    if (!resource || freed.has(resource)) continue
    freed.add(resource)
    resource.dispose()
  }
}

export function clearGroup(group: Group): void {
  const freed = new Set<object>()
  // Loops over a copy, because `remove` shortens `children` during the loop.
  for (const child of [...group.children]) {
    group.remove(child)
    disposeObjectTree(child, freed)
  }
}

export function putOnLayer(object: Object3D, layer: number): void {
  object.layers.set(layer)
  // Layers are not inherited in three.js, so each descendant needs its own setting.
  for (const part of object.children) putOnLayer(part, layer)
}

/** Gives the objects that it hid. */
export function hideWallObjects(group: Group, wallIds: ReadonlySet<string>): Object3D[] {
  const walls = group.children.filter(
    ({ userData }) => userData.objectType === 'wall' && wallIds.has(userData.objectId),
  )
  // Walls that were already hidden are in the result too, so `showObjects` will show them as well.
  for (const wall of walls) wall.visible = false
  return walls
}

export function showObjects(objects: readonly Object3D[]): void {
  for (const object of objects) object.visible = true
}
