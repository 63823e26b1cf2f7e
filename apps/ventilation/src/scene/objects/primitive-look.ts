import {
  DoubleSide,
  FrontSide,
  LineBasicMaterial,
  type Material,
  MeshBasicMaterial,
  MeshStandardMaterial,
} from 'three'
import { NO_GLOW } from '../colors.ts'
import type { ScenePrimitive } from '../primitives/primitive.ts'

/** A material, before it is made: equal keys give equal materials. */
export interface Look {
  key: string
  create(): Material
}

/** The family of a primitive's material. Within a family an object only changes its looks. */
export function materialKey({ material = 'standard', edgeColor, ignoreClipping }: ScenePrimitive): string {
  return `${material}:${edgeColor ? 'edges' : 'plain'}:${ignoreClipping ? 'unclipped' : 'clipped'}`
}

function lookOf<Values extends object>(
  primitive: ScenePrimitive,
  Kind: new (values: Values) => Material,
  values: Values,
): Look {
  return { key: `${materialKey(primitive)}:${Object.values(values)}`, create: () => new Kind(values) }
}

export function surfaceLook(primitive: ScenePrimitive): Look {
  const { color, opacity = 1 } = primitive
  const surface = {
    color,
    opacity,
    transparent: opacity < 1,
    depthWrite: opacity >= 1,
    side: primitive.kind === 'mesh' ? DoubleSide : FrontSide,
    // The faces step back, so that their edge lines are not half swallowed.
    polygonOffset: primitive.edgeColor !== undefined,
    polygonOffsetFactor: 1,
    polygonOffsetUnits: 1,
  }
  if (primitive.material === 'basic') return lookOf(primitive, MeshBasicMaterial, surface)
  const { emissive = NO_GLOW, emissiveIntensity = 0, roughness = 0.6, metalness = 0.12 } = primitive
  return lookOf(primitive, MeshStandardMaterial, {
    ...surface,
    emissive,
    emissiveIntensity,
    roughness,
    metalness,
    flatShading: primitive.flatShading ?? false,
  })
}

export function edgeLook(primitive: ScenePrimitive): Look {
  const { color, edgeColor = color, edgeOpacity = 1 } = primitive
  return lookOf(primitive, LineBasicMaterial, {
    color: edgeColor,
    opacity: edgeOpacity,
    transparent: edgeOpacity < 1,
    depthWrite: false,
  })
}
