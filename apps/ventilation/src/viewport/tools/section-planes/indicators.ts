import type { Point3, SectionPlaneKind } from '@marlox/ventilation-core'
import {
  BufferGeometry,
  DoubleSide,
  LineBasicMaterial,
  LineLoop,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  SphereGeometry,
} from 'three'
import { modelToScene } from '../../../scene/axes.ts'
import { SELECTION_BLUE } from '../../../scene/colors.ts'
import type { CameraRig } from '../../stage/camera-rig.ts'

/** In order round the rectangle, as signs of its half width and half depth. */
const CORNERS = {
  'north-west': [-1, 1],
  'north-east': [1, 1],
  'south-east': [1, -1],
  'south-west': [-1, -1],
} as const

const PLANE_COLORS = { top: '#F59E0B', bottom: '#38BDF8' }
/** Unequal, so that the handles of the two planes lie apart in a plan view. */
const PLANE_SCALES = { top: 1, bottom: 0.88 }

/** The rectangle that stands for an endless plane. */
export interface IndicatorRectangle {
  center: { x: number; y: number }
  halfWidthM: number
  halfDepthM: number
}

export interface Handle {
  kind: SectionPlaneKind
  corner: string
  point: Point3
}

/** Round the orbit target, of a size that fits the view. */
export function rectangleInView(rig: CameraRig, kind: SectionPlaneKind): IndicatorRectangle {
  const heightM = rig.metresPerPixel() * rig.height * PLANE_SCALES[kind]
  const widthM = heightM * Math.max(rig.width / rig.height, 0.1)
  return { center: rig.target, halfWidthM: widthM * 0.24, halfDepthM: heightM * 0.2 }
}

export function handlesOf(
  kind: SectionPlaneKind,
  rectangle: IndicatorRectangle,
  elevationM: number,
): Handle[] {
  const { center, halfWidthM, halfDepthM } = rectangle
  return Object.entries(CORNERS).map(([corner, [east, north]]) => ({
    kind,
    corner,
    point: { x: center.x + east * halfWidthM, y: center.y + north * halfDepthM, z: elevationM },
  }))
}

/** One plane: its sheet, its outline and its four handles, all seen through the model. */
export function indicatorObjects(handles: Handle[], metresPerPixel: number, hovered?: Handle): Object3D[] {
  const { kind } = handles[0]!
  const paint = { color: PLANE_COLORS[kind], transparent: true, depthTest: false, depthWrite: false }
  const corners = handles.map(({ point }) => modelToScene(point))

  const sheet = new Mesh(
    new BufferGeometry().setFromPoints(corners).setIndex([0, 1, 2, 0, 2, 3]),
    new MeshBasicMaterial({ ...paint, opacity: 0.22, side: DoubleSide }),
  )
  sheet.renderOrder = 6
  const outline = new LineLoop(
    new BufferGeometry().setFromPoints(corners),
    new LineBasicMaterial({ ...paint, opacity: 0.95 }),
  )
  outline.renderOrder = 7

  const ball = new SphereGeometry(Math.max(7 * metresPerPixel, 0.035), 14, 10)
  const knobs = handles.map(({ corner }, index) => {
    const lit = hovered?.kind === kind && hovered.corner === corner
    const knob = new Mesh(ball, new MeshBasicMaterial(lit ? { ...paint, color: SELECTION_BLUE } : paint))
    knob.position.copy(corners[index]!)
    knob.renderOrder = 8
    return knob
  })
  return [sheet, outline, ...knobs]
}
