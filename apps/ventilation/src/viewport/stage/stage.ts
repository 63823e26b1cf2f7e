import type { SectionPlanes } from '@marlox/ventilation-core'
import {
  Color,
  DirectionalLight,
  Group,
  HemisphereLight,
  type Material,
  type Mesh,
  type Object3D,
  OrthographicCamera,
  type Plane,
  Scene,
  Sphere,
  Vector3,
  type WebGLRenderer,
} from 'three'
import { clippingSet } from '../../scene/clipping.ts'
import {
  disposeObjectTree,
  hideWallObjects,
  putOnLayer,
  showObjects,
} from '../../scene/objects/object-tree.ts'
import { ScenePrimitiveSync } from '../../scene/objects/primitive-sync.ts'
import { RedrawnGroup } from '../../scene/objects/redrawn-group.ts'
import { type PictureLoader, UnderlayLayer, type UnderlayView } from '../../scene/objects/underlay-layer.ts'
import type { ScenePrimitive } from '../../scene/primitives/primitive.ts'
import type { ScreenPoint } from '../../scene/screen/projector.ts'
import { createAxesGizmo, createGrid, createSkyDome } from '../../scene/view/backdrop.ts'
import { CameraRig } from './camera-rig.ts'

/** What a tool would make, shown in the scene. The stage frees the objects when it is done with them. */
export interface Preview {
  objects: Object3D[]
  /** The section planes cut it as they cut the model. */
  clipped?: boolean
  /** Walls that the preview stands in for. */
  hiddenWallIds?: ReadonlySet<string>
}

type Renderer = Pick<WebGLRenderer, 'render' | 'autoClearColor'>

/** The layer of what may be drawn over the rest of the model. */
const UPPERMOST = 1
const REST_FADED_BY = 0.7

/** The scene and its cameras. It needs no graphics card until it is drawn. */
export class Stage {
  readonly rig = new CameraRig()
  readonly scene = new Scene()
  readonly #primitives = new ScenePrimitiveSync(new Group(), id => this.#layerOf(id))
  readonly #underlays: UnderlayLayer
  readonly #preview = new RedrawnGroup('preview')
  readonly #indicators = new RedrawnGroup('section-plane-indicators')
  readonly #sky = createSkyDome()
  readonly #grid = createGrid()
  readonly #gizmo = createAxesGizmo()
  #clippingPlanes: Plane[] = []
  #hiddenWalls: Object3D[] = []
  /** Around the tagged objects; out of date once one of them has changed. */
  #spheres = new Float64Array()
  #spheresHold = false
  #uppermostIds?: ReadonlySet<string>
  #changed = true

  constructor(loadPicture: PictureLoader) {
    this.#underlays = new UnderlayLayer(new Group(), (source, onLoad) =>
      loadPicture(source, texture => {
        onLoad(texture)
        this.invalidate()
      }),
    )
    const sun = new DirectionalLight('#fff7e7', 2.8)
    sun.position.set(12, 25, 8)
    const daylight = new HemisphereLight('#ffffff', '#66716e', 2.25)
    for (const { layers } of [sun, daylight, this.#sky]) layers.enableAll()
    for (const guide of [this.#grid, this.#gizmo]) putOnLayer(guide, UPPERMOST)
    const model = new Group().add(this.#underlays.group, this.#primitives.group, this.#preview.group)
    this.scene.background = new Color('#f2f0ea')
    this.scene.add(this.#sky, this.#grid, this.#gizmo, daylight, sun)
    this.scene.add(model, this.#indicators.group)
  }

  /** The objects that carry tags. Their edge lines are not among them, and so steal no pick. */
  taggedObjects(): Object3D[] {
    return this.#underlays.group.children.concat(this.#primitives.group.children)
  }

  /** Of these, all that may be met within so many pixels of a place of the screen. */
  objectsNear(at: ScreenPoint, reachPx: number): Object3D[] {
    const { ray } = this.rig.rayThrough(at)
    const objects = this.taggedObjects()
    const spheres = this.#spheresAround(objects)
    const centre = new Vector3()
    return objects.filter((_, index) => {
      centre.fromArray(spheres, 4 * index)
      const reachM = spheres[4 * index + 3]! + reachPx * this.rig.metresPerPixel(centre)
      return ray.distanceSqToPoint(centre) <= reachM * reachM
    })
  }

  /** Of each the centre and the radius. */
  #spheresAround(objects: readonly Object3D[]): Float64Array {
    if (this.#spheresHold) return this.#spheres
    this.#spheresHold = true
    // A hover changes colours with every frame, and half a megabyte each time would keep the collector busy.
    if (this.#spheres.length !== 4 * objects.length) this.#spheres = new Float64Array(4 * objects.length)
    const sphere = new Sphere()
    objects.forEach((object, index) => {
      const { geometry, matrixWorld } = object as Mesh
      if (!geometry.boundingSphere) geometry.computeBoundingSphere()
      sphere.copy(geometry.boundingSphere!).applyMatrix4(matrixWorld)
      sphere.center.toArray(this.#spheres, 4 * index)
      this.#spheres[4 * index + 3] = sphere.radius
    })
    return this.#spheres
  }

  showPrimitives(primitives: readonly ScenePrimitive[]): void {
    this.#primitives.sync(primitives)
    this.#spheresHold = false
    this.invalidate()
  }

  showUnderlays(underlays: readonly UnderlayView[]): void {
    this.#underlays.sync(underlays)
    this.#spheresHold = false
    this.#arrange(this.#underlays.group.children)
  }

  /** These are drawn over the rest of the model, wherever they lie, and the rest is faded. */
  putUppermost(ids?: ReadonlySet<string>): void {
    this.#uppermostIds = ids
    this.#arrange(this.taggedObjects())
  }

  #arrange(objects: readonly Object3D[]): void {
    for (const object of objects) putOnLayer(object, this.#layerOf(object.userData.objectId))
    this.invalidate()
  }

  #layerOf(objectId: string): number {
    return this.#uppermostIds?.has(objectId) ? UPPERMOST : 0
  }

  showGridAt(elevationM: number): void {
    this.#grid.position.y = elevationM
    this.invalidate()
  }

  clip(sectionPlanes?: SectionPlanes): void {
    this.#clippingPlanes = clippingSet(sectionPlanes)
    this.#primitives.setClippingPlanes(this.#clippingPlanes)
    this.#underlays.setClippingPlanes(this.#clippingPlanes)
    this.invalidate()
  }

  showPreview({ objects, clipped, hiddenWallIds }: Preview = { objects: [] }): void {
    showObjects(this.#hiddenWalls)
    this.#hiddenWalls = hiddenWallIds ? hideWallObjects(this.#primitives.group, hiddenWallIds) : []
    for (const { material } of clipped ? (objects as { material?: Material }[]) : [])
      if (material) material.clippingPlanes = this.#clippingPlanes
    for (const object of objects) putOnLayer(object, UPPERMOST)
    if (this.#preview.replace(objects)) this.invalidate()
  }

  showIndicators(objects: readonly Object3D[]): void {
    for (const object of objects) putOnLayer(object, UPPERMOST)
    if (this.#indicators.replace(objects)) this.invalidate()
  }

  /** The picture on the screen is out of date. */
  invalidate(): void {
    this.#changed = true
  }

  /**
   * Draws only when the picture would differ, so that a studio at rest leaves the graphics card alone. Tells whether it
   * has.
   */
  draw(renderer: Renderer): boolean {
    if (!this.#changed) return false
    this.#changed = false
    const { camera, controls } = this.rig
    // The horizon is as high as the eye. A drawing has no eye: there the sky begins at the ground.
    if (camera instanceof OrthographicCamera) this.#sky.position.copy(controls.target).setY(0)
    else this.#sky.position.copy(camera.position)
    camera.layers.enableAll()
    if (this.#uppermostIds) {
      camera.layers.set(0)
      renderer.render(this.scene, camera)
      camera.layers.set(UPPERMOST)
      this.#drawOver(renderer)
    } else renderer.render(this.scene, camera)
    this.#preview.freeRetired()
    this.#indicators.freeRetired()
    return true
  }

  /** Keeps the picture, but no depths, and fades it. */
  #drawOver(renderer: Renderer): void {
    const { background } = this.scene
    const { opacity } = this.#sky.material.uniforms
    this.scene.background = null
    renderer.autoClearColor = false
    opacity!.value = REST_FADED_BY
    renderer.render(this.scene, this.rig.camera)
    opacity!.value = 1
    renderer.autoClearColor = true
    this.scene.background = background
  }

  dispose(): void {
    for (const part of [this.#primitives, this.#underlays, this.#preview, this.#indicators]) part.dispose()
    for (const object of [this.#gizmo, this.#sky, this.#grid]) disposeObjectTree(object)
  }
}
