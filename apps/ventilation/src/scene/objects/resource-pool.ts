/** Geometries or materials that equal drawables share: thousands of ducts need a handful of each. */
export class ResourcePool<Resource extends { dispose(): void }> {
  readonly #byKey = new Map<string, Resource>()

  get(key: string, create: () => Resource): Resource {
    let resource = this.#byKey.get(key)
    if (!resource) {
      resource = create()
      this.#byKey.set(key, resource)
    }
    return resource
  }

  values(): Iterable<Resource> {
    return this.#byKey.values()
  }

  freeAllBut(used: ReadonlySet<object>): void {
    for (const [key, resource] of this.#byKey) {
      if (used.has(resource)) continue
      resource.dispose()
      this.#byKey.delete(key)
    }
  }
}
