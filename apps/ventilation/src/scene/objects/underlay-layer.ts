import { type Point3, toRadians } from '@marlox/ventilation-core'
import {
  DoubleSide,
  type Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  type Plane,
  PlaneGeometry,
  SRGBColorSpace,
  type Texture,
} from 'three'
import { modelToScene } from '../axes.ts'
import { SELECTION_BLUE } from '../colors.ts'
import { thickLine } from './lines.ts'
import { disposeObjectTree, type ObjectTags } from './object-tree.ts'

export interface UnderlayView {
  id: string
  /** The picture as a data URL. */
  source: string
  /** The lower left corner, about which the picture turns. */
  position: Point3
  width: number
  height: number
  rotationDeg: number
  opacity: number
  selected: boolean
  hovered: boolean
}

/** Calls back when the picture is decoded, and never when it cannot be. */
export type PictureLoader = (source: string, onLoad: (texture: Texture) => void) => void

/** After the grid, before the model. */
const RENDER_ORDER = -2

interface Entry {
  mesh: Mesh<PlaneGeometry, MeshBasicMaterial>
  source: string
  geometryKey: string
  outline?: Object3D
}

/** A plan lies this far below its level, clear of what is drawn on it. */
const SINK_M = 0.01
/** So much higher lies each plan than the one that it covers, for the pointer to meet it first. */
const SHEET_M = 0.00001

/** The plans under the model, as textured horizontal planes. */
export class UnderlayLayer {
  readonly group: Group
  readonly #loader: PictureLoader
  readonly #underlays = new Map<string, Entry>()
  #clippingPlanes: Plane[] = []

  constructor(group: Group, loader: PictureLoader) {
    this.group = group
    this.#loader = loader
  }

  sync(underlays: readonly UnderlayView[]): void {
    const wanted = new Map(underlays.map(underlay => [underlay.id, underlay]))
    for (const [id, entry] of this.#underlays) {
      if (wanted.get(id)?.source === entry.source) continue
      this.#disposeUnderlayEntry(entry)
      this.#underlays.delete(id)
    }
    // Of two plans on a level the later lies on top.
    const upwards = underlays.toSorted((a, b) => a.position.z - b.position.z)
    for (const [place, underlay] of upwards.entries()) {
      const entry = this.#underlays.get(underlay.id) ?? this.#create(underlay)
      const { mesh } = entry
      if (entry.geometryKey !== geometryKey(underlay)) this.#resize(entry, underlay)
      const z = underlay.position.z - SINK_M + place * SHEET_M
      mesh.position.copy(modelToScene({ ...underlay.position, z }))
      mesh.renderOrder = RENDER_ORDER + place / upwards.length
      mesh.rotation.y = toRadians(underlay.rotationDeg)
      mesh.updateMatrixWorld()
      mesh.material.opacity = underlay.opacity
      this.#updateOutline(entry, underlay)
    }
  }

  dispose(): void {
    this.sync([])
  }

  setClippingPlanes(planes: readonly Plane[]): void {
    this.#clippingPlanes = [...planes]
    for (const { mesh } of this.#underlays.values()) mesh.material.clippingPlanes = this.#clippingPlanes
  }

  #create(underlay: UnderlayView): Entry {
    const { id, source } = underlay
    const mesh = new Mesh(
      createPlane(underlay),
      new MeshBasicMaterial({
        transparent: true,
        depthWrite: false,
        polygonOffset: true,
        polygonOffsetFactor: 1,
        polygonOffsetUnits: 1,
        side: DoubleSide,
        clippingPlanes: this.#clippingPlanes,
      }),
    )
    mesh.userData = { objectId: id, objectType: 'underlay', ignoreClipping: false } satisfies ObjectTags
    const entry = { mesh, source, geometryKey: geometryKey(underlay) }
    this.#underlays.set(id, entry)
    this.group.add(mesh)

    this.#loader(source, texture => {
      if (this.#underlays.get(id) !== entry) return texture.dispose()
      texture.colorSpace = SRGBColorSpace
      // Keeps the thin lines of a plan sharp in a slanted view.
      texture.anisotropy = 8
      mesh.material.map = texture
      mesh.material.needsUpdate = true
    })
    return entry
  }

  /** The picture stays: a plan of 8000 pixels takes seconds to decode, and its size changes with each typed digit. */
  #resize(entry: Entry, underlay: UnderlayView): void {
    entry.mesh.geometry.dispose()
    entry.mesh.geometry = createPlane(underlay)
    entry.geometryKey = geometryKey(underlay)
    this.#dropOutline(entry)
  }

  #dropOutline(entry: Entry): void {
    this.#free(entry.outline)
    entry.outline = undefined
  }

  #updateOutline(entry: Entry, underlay: UnderlayView): void {
    if (!underlay.selected && !underlay.hovered) {
      this.#dropOutline(entry)
      return
    }
    if (!entry.outline) {
      entry.outline = createOutline(underlay)
      entry.outline.userData = entry.mesh.userData
      this.group.add(entry.outline)
    }
    entry.outline.position.copy(entry.mesh.position)
    entry.outline.quaternion.copy(entry.mesh.quaternion)
  }

  #disposeUnderlayEntry({ mesh, outline }: Entry): void {
    this.#free(mesh)
    this.#free(outline)
  }

  #free(object: Object3D | undefined): void {
    if (!object) return
    this.group.remove(object)
    disposeObjectTree(object)
  }
}

function geometryKey({ width, height }: UnderlayView): string {
  return `${width}:${height}`
}

function createPlane({ width, height }: UnderlayView): PlaneGeometry {
  return new PlaneGeometry(width, height).translate(width / 2, height / 2, 0).rotateX(-Math.PI / 2)
}

function createOutline({ width, height }: UnderlayView): Object3D {
  const at = (x: number, y: number) => ({ x, y, z: 0 })
  const corners = [at(0, 0), at(width, 0), at(width, height), at(0, height), at(0, 0)]
  const outline = thickLine(corners, SELECTION_BLUE, 2.5, 12)
  // The picture is what one picks, not its frame.
  outline.raycast = () => {}
  return outline
}
