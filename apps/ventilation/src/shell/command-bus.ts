export type CameraView = 'iso' | 'top' | 'front' | 'right'
type CameraPreset = 'top-parallel' | 'iso-perspective'

export interface ClientPoint {
  clientX: number
  clientY: number
}

/** What the user typed in place of pointing. A window's position may leave out either of its values. */
export interface TypedMeasurement {
  valueMm?: number
  secondaryValueMm?: number
  angleDeg?: number
  axisOnly: boolean
}

/** Every command with the arguments of its handlers. */
export interface Commands {
  frame: [when?: 'unseen']
  camera: [view: CameraView]
  cameraPreset: [preset: CameraPreset]
  focus: [objectId: string]
  actionHint: [hint: { message: string; pointer?: ClientPoint }]
  cancelMove: []
  startMoveCopy: []
  applyMeasurement: [typed: TypedMeasurement]
  cancelMeasurement: []
  cycleWallAnchor: []
  cycleWallClearance: []
  cycleWindowAnchor: []
  toggleWindowElevationReference: []
  sectionPlaneSettings: []
}

type Handler<Name extends keyof Commands> = (...payload: Commands[Name]) => unknown

/** How the shell and the viewport call each other without knowing each other. */
export class CommandBus {
  readonly #handlers = new Map<keyof Commands, Set<unknown>>()

  /** Gives the function that removes the handler again. */
  register<Name extends keyof Commands>(name: Name, handler: Handler<Name>): () => void {
    this.#handlers.set(name, (this.#handlers.get(name) ?? new Set()).add(handler))
    return () => {
      const handlers = this.#handlers.get(name)
      handlers?.delete(handler)
      if (handlers?.size === 0) this.#handlers.delete(name)
    }
  }

  /** Calls the handlers in the order of their registration. */
  execute<Name extends keyof Commands>(name: Name, ...payload: Commands[Name]): void {
    const handlers = [...(this.#handlers.get(name) ?? [])] as Handler<Name>[]
    for (const handler of handlers) handler(...payload)
  }
}
