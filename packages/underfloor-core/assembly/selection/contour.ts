const MOST_RUNS: f64 = 2000
const TOLERANCE: f64 = 1e-9

// Loss coefficients of a long-radius elbow and a return bend (EPANET 2.2 user manual, table 3.3).
const BEND_90_LOSS: f64 = 0.6
const BEND_180_LOSS: f64 = 2.2

/** The pipe of one contour, laid in a square as `src/contour/contour-layout.ts` lays it. */
export class Contour {
  lengthM: f64 = 0
  /** The sum of the loss coefficients of all bends. */
  bendLoss: f64 = 0
}

/** Null when the square is too small or too large for the pitch. */
export function layContour(areaM2: f64, pitch: f64, isSerpentine: bool): Contour | null {
  const side = sqrt(areaM2)
  if (!(pitch > 0 && side >= 4 * pitch && side / pitch <= MOST_RUNS)) return null
  if (!isSerpentine) return alongPath(doubleSpiral(side, pitch), pitch)
  const runs = floor(side / pitch)
  return {
    lengthM: runs * (side - 2 * pitch) + ((runs - 1) * Math.PI * pitch) / 2,
    bendLoss: BEND_180_LOSS * (runs - 1),
  }
}

class Point {
  x: f64 = 0
  y: f64 = 0
}

function spiralCorners(side: f64, pitch: f64, offset: f64): Point[] {
  const corners: Point[] = [{ x: offset, y: offset }]
  for (let near = offset, far = side - offset; far - near > 2 * pitch; near += 2 * pitch, far -= 2 * pitch) {
    corners.push({ x: near, y: far })
    corners.push({ x: far, y: far })
    corners.push({ x: far, y: near })
    corners.push({ x: near + 2 * pitch, y: near })
  }
  return corners
}

function doubleSpiral(side: f64, pitch: f64): Point[] {
  const inward = spiralCorners(side, pitch, pitch / 2)
  const outward = spiralCorners(side, pitch, 1.5 * pitch).reverse()
  inward.push({ x: outward[0].x, y: inward[inward.length - 1].y })
  outward.push({ x: 1.5 * pitch, y: pitch / 2 })
  return inward.concat(outward)
}

/** Every corner is cut by a quarter circle of half a pitch. */
function alongPath(path: Point[], pitch: f64): Contour {
  const contour = new Contour()
  const previousLeg = new Point()
  for (let index = 1; index < path.length; index++) {
    const x = path[index].x - path[index - 1].x
    const y = path[index].y - path[index - 1].y
    const length = sqrt(x * x + y * y)
    if (length < TOLERANCE) continue
    contour.lengthM += length
    if (abs(previousLeg.x * y - previousLeg.y * x) > TOLERANCE) {
      contour.lengthM -= ((2 - Math.PI / 2) * pitch) / 2
      contour.bendLoss += BEND_90_LOSS
    }
    previousLeg.x = x
    previousLeg.y = y
  }
  return contour
}
