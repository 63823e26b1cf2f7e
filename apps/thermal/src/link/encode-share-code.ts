/*
 * Writes a construction as bytes and turns them, with two check bytes, into text that fits a URL.
 * It first gathers the layers to be written, then picks the codebook and the lowest revision that
 * can hold them, because both go into the header ahead of everything else. The writer leaves out
 * what the reader can rebuild, such as default names and baseline numbers. The order of the calls
 * is the format itself: decode-share-code.ts reads in the same order, so a change here needs its
 * counterpart there.
 */
import {
  CONSTRUCTION_KINDS,
  DEFAULT_CONSTRUCTION_NAMES,
  type EnvelopeInput,
  type EnvelopeLayer,
  isEnvelopeInput,
  LAYER_KINDS,
  type LayerExecution,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { type Codebook, SHARE_CODEBOOK_V1, SHARE_CODEBOOK_V2 } from './codebook.ts'
import { crc16 } from './crc16.ts'
import {
  CLIMATE_LINK_FIELDS,
  CONDITION_LINK_FIELDS,
  CROSS_MEMBER_BASE,
  CROSS_MEMBER_LINK_FIELDS,
  FRAME_BASE,
  FRAME_FLANGE_LINK_FIELDS,
  FRAME_LINK_FIELDS,
  hasSettlementFields,
  LAYER_LINK_FIELDS,
  LOG_LINK_FIELDS,
  linkBaselineConditions,
  linkLayerBaseline,
  linkLayerName,
  MASONRY_LINK_FIELDS,
  MATERIAL_LINK_FIELDS,
  manualClimateBase,
  SETTLEMENT_CLIMATE_LINK_FIELDS,
  sameLinkValue,
} from './link-fields.ts'
import { MAXIMUM_LAYERS } from './link-limits.ts'
import { ShareCodeWriter } from './share-code-writer.ts'

/**
 * What a link can carry grows with its revision: 4 the enabled layers, 5 flanges of steel profiles, 6 climates of
 * settlements, 7 names, disabled layers and the constructions of other kinds.
 */
type Revision = 4 | 5 | 6 | 7

function crossMembersOf(layer: EnvelopeLayer) {
  return layer.execution?.mode === 'frame' ? layer.execution.cross : undefined
}

class ConstructionWriter extends ShareCodeWriter {
  readonly #codebook: Codebook
  readonly #revision: Revision

  constructor(codebook: Codebook, revision: Revision) {
    super()
    this.#codebook = codebook
    this.#revision = revision
  }

  name(name: string, rebuilt: string): void {
    // An undefined text tells the reader to rebuild the name itself, so `rebuilt` must be exactly
    // what the reader would compute.
    this.text(name === rebuilt ? undefined : name)
  }

  material(material: ThermalMaterial | undefined): void {
    const { materials, materialCodes } = this.#codebook
    this.reference(material, materials, materialCodes, MATERIAL_LINK_FIELDS, {})
  }

  climate(climate: EnvelopeInput['climate']): void {
    // Earlier links could refer to a settlement's climate, and no longer opened once its release was gone.
    if (this.#revision >= 6) this.byte(0)
    const fields = this.#revision >= 6 ? SETTLEMENT_CLIMATE_LINK_FIELDS : CLIMATE_LINK_FIELDS
    const { climates, climateCodes } = this.#codebook
    this.reference(climate, climates, climateCodes, fields, manualClimateBase)
  }

  layers(layers: readonly EnvelopeLayer[]): void {
    // The reader refuses more layers than this, so such a link could be made but not opened.
    if (layers.length > MAXIMUM_LAYERS) throw new Error('Расчёт слишком большой для ссылки.')
    this.uint(layers.length)
    for (const layer of layers) this.#layer(layer)
  }

  #layer(layer: EnvelopeLayer): void {
    const { secondaryMaterial, execution } = layer
    const base: Partial<EnvelopeLayer> = linkLayerBaseline(layer)
    // Known before anything is written, because the flag stands in the first byte while the
    // numbers come near the end. A frame layer whose fraction equals stud width / step needs no
    // numbers of its own.
    const hasOwnNumbers = LAYER_LINK_FIELDS.some(([name]) => {
      const field = name as keyof EnvelopeLayer
      return !sameLinkValue(layer[field], base[field])
    })
    // For example, kind 1 with an execution, disabled, gives 1 + 32 + 128 = 161. The kind has four
    // bits, so a list of more than 16 kinds would run into the flags.
    this.byte(
      LAYER_KINDS.indexOf(layer.kind) +
        (secondaryMaterial ? 16 : 0) +
        (execution ? 32 : 0) +
        (hasOwnNumbers ? 64 : 0) +
        (layer.enabled ? 0 : 128),
    )
    this.number(layer.thicknessMm)
    this.material(layer.material)
    if (secondaryMaterial) this.material(secondaryMaterial)
    if (execution) this.#execution(execution)
    if (hasOwnNumbers) this.diff(layer, base, LAYER_LINK_FIELDS)
    if (this.#revision === 7) this.name(layer.name, linkLayerName(layer))
  }

  #execution(execution: LayerExecution): void {
    if (execution.mode === 'masonry') {
      this.byte(2)
      this.diff(execution, {}, MASONRY_LINK_FIELDS)
    } else if (execution.mode === 'log') {
      this.byte(3)
      this.diff(execution, {}, LOG_LINK_FIELDS)
    } else {
      const { cross } = execution
      this.byte(cross ? 1 : 0)
      // Revision 4 has no place for a flange width; encodeShareCode picks it only when no written
      // layer has one.
      this.diff(execution, FRAME_BASE, this.#revision >= 5 ? FRAME_FLANGE_LINK_FIELDS : FRAME_LINK_FIELDS)
      if (!cross) return
      this.material(cross.material)
      this.diff(cross, CROSS_MEMBER_BASE, CROSS_MEMBER_LINK_FIELDS)
    }
  }
}

function needsSecondCodebook(layers: readonly EnvelopeLayer[]): boolean {
  // Asks for the second book only when a material is found there and not in the first. A material
  // in neither gains nothing from it and leaves the choice alone.
  return layers
    .flatMap(layer => [layer.material, layer.secondaryMaterial, crossMembersOf(layer)?.material])
    .some(
      material =>
        material &&
        SHARE_CODEBOOK_V2.materialCodes.has(material.id) &&
        !SHARE_CODEBOOK_V1.materialCodes.has(material.id),
    )
}

function hasFlange({ execution }: EnvelopeLayer): boolean {
  return execution?.mode === 'frame' && execution.profileFlangeWidthMm !== undefined
}

function base64Url(bytes: readonly number[]): string {
  let binary = ''
  for (const byte of bytes) binary += String.fromCharCode(byte)
  return btoa(binary).replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '')
}

/** The construction as the short text that a link carries. */
export function encodeShareCode(input: EnvelopeInput): string {
  if (!isEnvelopeInput(input)) throw new Error('Расчёт содержит неполные или повреждённые данные.')
  // Walking the list of kinds makes the order independent of how the object's keys were added, so
  // equal constructions give equal codes.
  const stored = CONSTRUCTION_KINDS.flatMap(kind => {
    const construction = input.constructions?.[kind]
    return construction ? [{ kind, construction }] : []
  })
  // Disabled layers need revision 7, which is used only with stored constructions; otherwise they
  // are left out of the link.
  const layers = stored.length > 0 ? input.layers : input.layers.filter(layer => layer.enabled)
  // Stored constructions count too: one material or flange in them affects the codebook or the
  // revision of the whole code.
  const written = [...layers, ...stored.flatMap(({ construction }) => construction.layers)]
  const isSecond = needsSecondCodebook(written)
  let revision: Revision = 4
  // Tested from the highest down, since a later revision also holds what the earlier ones can: 7
  // covers settlement climates and flanges as well.
  if (stored.length > 0) revision = 7
  else if (hasSettlementFields(input.climate)) revision = 6
  else if (written.some(hasFlange)) revision = 5

  const writer = new ConstructionWriter(isSecond ? SHARE_CODEBOOK_V2 : SHARE_CODEBOOK_V1, revision)
  // The second codebook with revision 6 gives 32 + 6 = 38, or 0x26: book in the high half,
  // revision in the low.
  writer.byte((isSecond ? 32 : 16) + revision)
  writer.byte(CONSTRUCTION_KINDS.indexOf(input.kind) + (input.operationCondition === 'B' ? 8 : 0))
  writer.climate(input.climate)
  writer.diff(input, linkBaselineConditions(input.climate), CONDITION_LINK_FIELDS)
  if (revision === 7) writer.name(input.name, DEFAULT_CONSTRUCTION_NAMES[input.kind])
  writer.layers(layers)
  if (revision === 7) {
    writer.uint(stored.length)
    for (const { kind, construction } of stored) {
      writer.byte(CONSTRUCTION_KINDS.indexOf(kind))
      writer.name(construction.name, DEFAULT_CONSTRUCTION_NAMES[kind])
      writer.number(construction.areaM2)
      writer.layers(construction.layers)
    }
  }
  // Computed before its own two bytes are appended, over the header and all fields. The high byte
  // goes first, so 0x1234 is written as 0x12, 0x34.
  const check = crc16(writer.bytes)
  writer.byte(check >> 8)
  writer.byte(check & 0xff)
  return base64Url(writer.bytes)
}
