export interface Connection {
  /** A `BuildUpLayer`. */
  kind: string
  /** Of a polyline, in pixels from the corner of the workspace. */
  points: string
}

/** With less room than this between them, the drawing is not beside the rows. */
const LEAST_GAP_PX = 20

/** A line from every row of the build-up to its band in the drawing. */
export function measureConnections(workspace: Element): Connection[] {
  const origin = workspace.getBoundingClientRect()
  return [...workspace.querySelectorAll<HTMLElement>('[data-build-up-field]')].flatMap(row => {
    const kind = row.dataset.buildUpField!
    const band = workspace.querySelector<SVGElement>(`[data-build-up-layer="${kind}"]`)
    if (!band) return []
    const from = row.getBoundingClientRect()
    const to = band.getBoundingClientRect()
    if (to.left - from.right < LEAST_GAP_PX || to.width === 0 || to.height === 0) return []

    const choice = kind === 'covering' ? row.querySelector('select') : null
    const startX = (choice?.getBoundingClientRect() ?? from).right + 6 - origin.left
    const startY = from.top + from.height / 2 - origin.top
    const bandX = to.left - origin.left
    const bandY = to.top + to.height / 2 - origin.top
    const kneeX = Math.min(startX + 18, (startX + bandX) / 2)
    const endX = bandX + (band.dataset.buildUpBoundary === 'ground' ? Math.min(32, to.width * 0.08) : 0)
    return { kind, points: `${startX},${startY} ${kneeX},${startY} ${bandX - 10},${bandY} ${endX},${bandY}` }
  })
}
