import { createEditorStore, type ProjectFile, type Underlay } from '@marlox/ventilation-core'

/** One grey pixel. */
export const PIXEL_PNG = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGNoAAAAggCBd81ytgAAAABJRU5ErkJggg==',
  'base64',
)

export function underlay(id: string, changes: Partial<Underlay> = {}): Underlay {
  return {
    id,
    name: id,
    mimeType: 'image/png',
    dataUrl: `data:image/png;base64,${PIXEL_PNG.toString('base64')}`,
    floorId: 'layer-default',
    position: { x: 0, y: 0, z: 0 },
    positionAnchor: 'lower-left',
    rotationDeg: 0,
    widthM: 10,
    heightM: 7,
    opacity: 0.45,
    locked: false,
    ...changes,
  }
}

/**
 * The default network inside four walls of 16 by 12 m around the origin. The south wall has two equal windows
 * and a narrow one, the east wall a doorway.
 */
export function walledOffice(): ProjectFile {
  const store = createEditorStore()
  const { enterWallSketch, addWallPoint, generateWalls, addWallOpening } = store.getState()
  enterWallSketch()
  for (const [x, y] of [
    [-8, -6],
    [8, -6],
    [8, 6],
    [-8, 6],
    [-8, -6],
  ] as const)
    addWallPoint({ x, y, z: 0 })
  generateWalls()
  const [south, east] = store.getState().project.building!.walls
  const window = {
    kind: 'window',
    wallId: south!.id,
    sillHeightM: 0.9,
    widthMm: 1200,
    heightMm: 1500,
  } as const
  addWallOpening({ ...window, id: 'window-1', startOffsetM: 2 })
  addWallOpening({ ...window, id: 'window-2', startOffsetM: 7.4 })
  addWallOpening({ ...window, id: 'window-3', startOffsetM: 12, widthMm: 900 })
  addWallOpening({
    id: 'door',
    kind: 'opening',
    wallId: east!.id,
    startOffsetM: 5.55,
    sillHeightM: 0,
    widthMm: 900,
    heightMm: 2100,
  })
  return store.getState().project
}
