/*
 * Builds two kinds of large project, one by writing nodes and ducts directly, the other by drawing
 * through the store. The network gains each node together with the one duct that leads to it, so
 * it stays a tree from the source. The lattice draws its walls first and then puts a window into
 * each wall that the store holds.
 */
import type { ProjectFile } from '../document/types.ts'
import { createEditorStore } from '../store/editor-store.ts'
import { at, duct, node, projectWith } from './projects.ts'

/** Storeys of 500 ducts on one riser: a main with 25 branches, each of which feeds nine terminals. */
export function tower(ductCount: number): ProjectFile {
  const nodes = [node('source', at(0, 0, 0), { kind: 'source' })]
  const segments: ProjectFile['segments'] = []
  // Once ductCount is reached this adds nothing, so the loops below can run out their storey and
  // the network still ends at exactly that many ducts.
  function extend(fromId: string, x: number, y: number, z: number, isTerminal = false): string {
    const id = `n${nodes.length}`
    if (segments.length === ductCount) return id
    nodes.push(node(id, at(x, y, z), isTerminal ? { kind: 'supply', airflowLps: 10 } : {}))
    segments.push(duct(`${fromId}-${id}`))
    return id
  }
  let riser = 'source'
  // A full storey takes one riser duct and 25 × (1 + 1 + 9 × 2) = 500 more.
  for (let z = 3; segments.length < ductCount; z += 3) {
    riser = extend(riser, 0, 0, z)
    let main = riser
    for (let x = 3; x <= 75; x += 3) {
      main = extend(main, x, 0, z)
      let branch = extend(main, x, 1, z)
      for (let y = 2; y <= 18; y += 2) {
        branch = extend(branch, x, y, z)
        extend(branch, x + 1, y, z, true)
      }
    }
  }
  return projectWith({ nodes, segments })
}

/** So many rooms each way, 4 m square, with a window in every wall. */
export function roomLattice(rooms: number): ProjectFile {
  const { getState } = createEditorStore()
  const { setProject, addWallPoint, finishWall, addWallOpening } = getState()
  setProject(projectWith({}))
  for (let line = 0; line <= rooms; line++) {
    for (const ends of [
      [at(0, line * 4), at(rooms * 4, line * 4)],
      [at(line * 4, 0), at(line * 4, rooms * 4)],
    ]) {
      for (const point of ends) addWallPoint(point)
      finishWall()
    }
  }
  // The state is read anew here, because the one taken above dates from before the walls.
  for (const { id: wallId } of getState().project.building!.walls) {
    const size = { startOffsetM: 0.5, sillHeightM: 0.9, widthMm: 1200, heightMm: 1500 }
    addWallOpening({ id: `window-${wallId}`, kind: 'window', wallId, ...size })
  }
  return getState().project
}
