import type { Camera, Material, Mesh, Scene, WebGLRenderer } from 'three'

/** What the benchmark sees of the built studio, through the hooks that React and three offer their debuggers. */
interface StudioProbe {
  reactCommits: number
  /** Off, a frame ends where the renderer would begin. */
  drawing: boolean
  /** Runs the next display frame now, with the React work that it causes. */
  frame(): Promise<void>
  pointer(type: string, x: number, y: number): void
  onPage(x: number, y: number, z: number): [x: number, y: number]
  meshes(): Mesh[]
  held(): { geometries: number; materials: number; textures: number }
}

declare global {
  var probe: StudioProbe
}

/** Runs in the page, before the studio's own scripts. */
export function installProbe(): void {
  let renderer: WebGLRenderer
  let shown: { scene: Scene; camera: Camera }
  const materials = new Set<Material>()
  const waiting = new Map<number, FrameRequestCallback>()
  const requestFrame = requestAnimationFrame

  function runWaiting(): void {
    for (const [request, callback] of [...waiting]) {
      waiting.delete(request)
      cancelAnimationFrame(request)
      callback(performance.now())
    }
  }
  globalThis.requestAnimationFrame = callback => {
    const request = requestFrame(runWaiting)
    waiting.set(request, callback)
    return request
  }

  function watch(seen: WebGLRenderer): void {
    const { render, renderBufferDirect } = seen
    renderer = seen
    seen.render = (scene, camera) => {
      shown = { scene: scene as Scene, camera }
      if (probe.drawing) render.call(seen, scene, camera)
    }
    seen.renderBufferDirect = (...call) => {
      const material = call[3]
      if (!materials.has(material)) material.addEventListener('dispose', () => materials.delete(material))
      materials.add(material)
      renderBufferDirect.apply(seen, call)
    }
  }
  Object.assign(globalThis, {
    __THREE_DEVTOOLS__: {
      dispatchEvent: ({ detail }: CustomEvent) => detail.isWebGLRenderer && watch(detail),
    },
    __REACT_DEVTOOLS_GLOBAL_HOOK__: {
      supportsFiber: true,
      inject: () => 1,
      onCommitFiberRoot: () => probe.reactCommits++,
    },
  })

  globalThis.probe = {
    reactCommits: 0,
    drawing: true,
    async frame() {
      runWaiting()
      await undefined
    },
    pointer(type, clientX, clientY) {
      const event = new PointerEvent(type, { clientX, clientY, isPrimary: true, bubbles: true })
      renderer.domElement.parentElement!.dispatchEvent(event)
    },
    onPage(x, y, z) {
      const { left, top, width, height } = renderer.domElement.getBoundingClientRect()
      const device = shown.camera.position.clone().set(x, z, -y).project(shown.camera)
      return [left + ((device.x + 1) * width) / 2, top + ((1 - device.y) * height) / 2]
    },
    meshes() {
      const meshes: Mesh[] = []
      shown.scene.traverse(object => object.userData.objectId && meshes.push(object as Mesh))
      return meshes
    },
    held: () => ({ ...renderer.info.memory, materials: materials.size }),
  }
}
