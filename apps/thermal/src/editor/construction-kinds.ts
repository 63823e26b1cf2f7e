import {
  type ConstructionKind,
  DEFAULT_CONSTRUCTION_NAMES,
  type EnvelopeInput,
  type StoredConstruction,
} from '@marlox/thermal-core'

/** The construction that the calculation keeps for a kind; a kind not visited yet has an empty one. */
export function constructionOf(input: EnvelopeInput, kind: ConstructionKind): StoredConstruction {
  if (kind === input.kind) return { name: input.name, areaM2: input.areaM2, layers: input.layers }
  return input.constructions?.[kind] ?? { name: DEFAULT_CONSTRUCTION_NAMES[kind], areaM2: 10, layers: [] }
}

/** Puts the current construction aside and takes up that of another kind. */
export function switchConstruction(input: EnvelopeInput, kind: ConstructionKind): EnvelopeInput {
  if (kind === input.kind) return input
  const { [kind]: _, ...others } = input.constructions ?? {}
  return {
    ...input,
    ...constructionOf(input, kind),
    kind,
    constructions: { ...others, [input.kind]: constructionOf(input, input.kind) },
  }
}

/** Gives one kind's construction the layers and the area of another's. */
export function copyConstructionLayers(
  input: EnvelopeInput,
  source: ConstructionKind,
  target: ConstructionKind,
  newId: () => string,
): EnvelopeInput {
  if (source === target) return input
  const { areaM2, layers } = constructionOf(input, source)
  const copied: StoredConstruction = {
    name: constructionOf(input, target).name,
    areaM2,
    layers: structuredClone(layers).map(layer => ({ ...layer, id: newId() })),
  }
  return target === input.kind
    ? { ...input, ...copied }
    : { ...input, constructions: { ...input.constructions, [target]: copied } }
}
