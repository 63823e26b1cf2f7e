import { Group, type Object3D } from 'three'
import { clearGroup } from './object-tree.ts'

/**
 * A group whose content is made anew on every pointer frame. What it held is freed only after the next picture
 * is drawn: the renderer drops a shader with its last material, and would compile it again for every frame.
 */
export class RedrawnGroup {
  readonly group = new Group()
  readonly #retired = new Group()

  constructor(name: string) {
    this.group.name = name
  }

  /** False when it was empty and stays so. */
  replace(objects: readonly Object3D[]): boolean {
    const old = [...this.group.children]
    for (const object of old) this.#retired.add(object)
    for (const object of objects) this.group.add(object)
    return old.length + objects.length > 0
  }

  freeRetired(): void {
    clearGroup(this.#retired)
  }

  dispose(): void {
    clearGroup(this.group)
    this.freeRetired()
  }
}
