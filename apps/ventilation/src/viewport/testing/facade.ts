import { createEditorStore, type WallOpening } from '@marlox/ventilation-core'
import { at, type Desk, openDesk } from './desk.ts'
import { emptyProject } from './drawings.ts'

const WALL_NAMES = ['west', 'south', 'annex'] as const

type WallName = (typeof WALL_NAMES)[number]

type Size = Partial<Pick<WallOpening, 'kind' | 'widthMm' | 'heightMm' | 'sillHeightM'>>

/**
 * A corner of the upper level, whose base lies at 3 m, seen from the south-west. Its walls are 200 mm thick: "west"
 * from 0, 4 to the origin, "south" on to 6, 0, and "annex" back to there from 10, 0. Windows are given by their
 * wall and offset, and are 1000 by 1000 over a sill of 1 m.
 */
export function openFacade(
  openings: Record<string, readonly [wall: WallName, offsetM: number, size?: Size]> = {},
) {
  const { getState } = createEditorStore()
  getState().setProject({ ...emptyProject(), activeFloorId: 'layer-1' })
  getState().setWallThicknessMm(200)
  for (const point of [at(0, 4), at(0, 0), at(6, 0)]) getState().addWallPoint(point)
  getState().finishWall()
  for (const point of [at(10, 0), at(6, 0)]) getState().addWallPoint(point)
  const wallIds = getState().project.building!.walls.map(({ id }) => id)
  for (const [id, [wall, startOffsetM, size]] of Object.entries(openings)) {
    const wallId = wallIds[WALL_NAMES.indexOf(wall)]!
    getState().addWallOpening({
      id,
      kind: 'window',
      wallId,
      startOffsetM,
      sillHeightM: 1,
      widthMm: 1000,
      heightMm: 1000,
      ...size,
    })
  }
  const desk = openDesk(getState().project)
  desk.command('cameraPreset', 'iso-perspective')
  desk.command('frame')
  return desk
}

/** On the outer face of the south wall and the annex, so high above their base. */
export function onFacade(x: number, heightM: number) {
  return at(x, -0.1, 3 + heightM)
}

/** The store's openings in list order, each as "wall offset sill" in metres. */
export function places({ state }: Desk): string[] {
  const { walls, openings = [] } = state.project.building!
  const metres = (value: number) => Number(value.toFixed(3))
  return openings.map(({ wallId, startOffsetM, sillHeightM }) => {
    const wall = WALL_NAMES[walls.findIndex(({ id }) => id === wallId)]
    return `${wall} ${metres(startOffsetM)} ${metres(sillHeightM)}`
  })
}

/** The distance and the sill's elevation in the measurement field. */
export function reading({ state }: Desk): (number | undefined)[] {
  return [state.measurement?.valueMm, state.measurement?.secondaryValueMm]
}
