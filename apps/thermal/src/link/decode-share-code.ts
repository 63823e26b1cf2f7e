/*
 * Rebuilds a construction from the text of a share code. The text is unpacked and its check bytes
 * compared, the header picks the codebook and the revision, and a reader then takes the fields
 * strictly in the order in which the writer put them. Most values are stored as differences from a
 * baseline, so a baseline has to be complete before its difference is read. The result is accepted
 * when no bytes are left over and the model's own check passes.
 */
import type { ClimateProfile } from '@marlox/climate-selector/types'
import {
  CONSTRUCTION_KINDS,
  type ConstructionKind,
  DEFAULT_CONSTRUCTION_NAMES,
  type EnvelopeClimate,
  type EnvelopeInput,
  type EnvelopeLayer,
  isEnvelopeInput,
  LAYER_KINDS,
  type LayerExecution,
  type StoredConstruction,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { fixSavedClimate } from '../model/outside-conditions.ts'
import { type Codebook, SHARE_CODEBOOK_V1, SHARE_CODEBOOK_V2 } from './codebook.ts'
import { crc16 } from './crc16.ts'
import { damagedLinkError, unsupportedLinkError } from './link-errors.ts'
import {
  CLIMATE_LINK_FIELDS,
  CONDITION_LINK_FIELDS,
  CROSS_MEMBER_BASE,
  CROSS_MEMBER_LINK_FIELDS,
  FRAME_BASE,
  FRAME_FLANGE_LINK_FIELDS,
  FRAME_LINK_FIELDS,
  LAYER_LINK_FIELDS,
  LOG_LINK_FIELDS,
  linkBaselineConditions,
  linkLayerBaseline,
  linkLayerName,
  MASONRY_LINK_FIELDS,
  MATERIAL_LINK_FIELDS,
  manualClimateBase,
  SETTLEMENT_CLIMATE_LINK_FIELDS,
} from './link-fields.ts'
import { MAXIMUM_LAYERS, SHARE_CODE_LIMIT } from './link-limits.ts'
import { ShareCodeReader } from './share-code-reader.ts'

/**
 * Four characters carry three bytes, so a limit of 300 bytes would allow 400 characters.
 */
const longestText = Math.ceil((SHARE_CODE_LIMIT * 4) / 3)

/** The bytes of a code without its check bytes. Only the text that the writer makes of them is accepted. */
export function unpackShareCode(text: string): Uint8Array {
  // A remainder of one character holds just six bits and cannot finish a byte, so no encoder
  // produces it.
  if (text.length > longestText || text.length % 4 === 1 || !/^[A-Za-z0-9_-]+$/.test(text))
    throw damagedLinkError()
  const base64 = text.replaceAll('-', '+').replaceAll('_', '/')
  const binary = atob(base64)
  const bytes = Uint8Array.from(binary, character => character.charCodeAt(0))
  const body = bytes.subarray(0, -2)
  const check = bytes.subarray(-2)
  // Encoding the bytes again catches texts whose unused last bits are set: "AB" and "AA" both
  // decode to a single zero byte, but only "AA" comes back. The check bytes stand high byte first,
  // and the length test leaves a body of at least five bytes.
  if (
    btoa(binary).replace(/=+$/, '') !== base64 ||
    bytes.length < 7 ||
    crc16(body) !== check[0]! * 256 + check[1]!
  )
    throw damagedLinkError()
  return body
}

/** Passes a value on unless the writer cannot have left it out. */
function present<Value>(value: Value | undefined): Value {
  if (value === undefined) throw damagedLinkError()
  return value
}

class ConstructionReader extends ShareCodeReader {
  readonly #codebook: Codebook
  readonly #revision: number

  constructor(bytes: Uint8Array, codebook: Codebook, revision: number) {
    super(bytes)
    this.#codebook = codebook
    this.#revision = revision
  }

  material(): ThermalMaterial | undefined {
    return this.reference(this.#codebook.materials, MATERIAL_LINK_FIELDS, {}) as ThermalMaterial | undefined
  }

  climate(profile: ClimateProfile | undefined): EnvelopeClimate {
    // The mark exists from revision 6 on. Reading it from an earlier code would take the first
    // byte of the climate itself and shift everything after it.
    const mark = this.#revision >= 6 ? this.byte() : 0
    if (mark > 1) throw damagedLinkError()
    if (mark === 1) {
      const version = this.text()
      const code = this.uint()
      // The profile must be of the same release and settlement, since the differences that follow
      // apply to exactly that data. The message starts with the word that decodeShareCode looks
      // for, so the caller gets this error and not the one for damage.
      if (!profile || profile.datasetVersion !== version || profile.settlementCode !== code)
        throw new Error('Неподдерживаемая ссылка: климатический профиль необходимо загрузить.')
      return this.diff(profile, SETTLEMENT_CLIMATE_LINK_FIELDS) as EnvelopeClimate
    }
    const fields = this.#revision >= 6 ? SETTLEMENT_CLIMATE_LINK_FIELDS : CLIMATE_LINK_FIELDS
    return present(this.reference(this.#codebook.climates, fields, manualClimateBase)) as EnvelopeClimate
  }

  layers(idPrefix: string): EnvelopeLayer[] {
    const count = this.uint()
    // A layer takes at least one byte, so a count above the remaining bytes is false. Checking
    // first keeps a damaged count from sizing the array.
    if (count > this.remaining || count > MAXIMUM_LAYERS) throw damagedLinkError()
    return Array.from({ length: count }, (_, index) => this.#layer(`${idPrefix}-${index}`))
  }

  #layer(id: string): EnvelopeLayer {
    // The low four bits are the kind; 16 announces a second material, 32 an execution, 64 own
    // numbers and 128 a disabled layer. For example, 98 = 64 + 32 + 2 is kind 2 with an execution
    // and own numbers.
    const flags = this.byte()
    const isDisabled = (flags & 128) !== 0
    if (isDisabled && this.#revision < 7) throw damagedLinkError()
    let layer: EnvelopeLayer = {
      id,
      name: '',
      kind: present(LAYER_KINDS[flags & 15]),
      thicknessMm: present(this.number()),
      enabled: !isDisabled,
    }
    const material = this.material()
    if (material) layer.material = material
    if (flags & 16) layer.secondaryMaterial = present(this.material())
    if (flags & 32) {
      // The execution comes before the layer's differences because the baseline depends on it: a
      // 50 mm stud at a 600 mm step gives a secondary fraction of 50 / 600, which the differences
      // may then replace.
      layer.execution = this.#execution()
      layer = { ...layer, ...linkLayerBaseline(layer) }
    }
    if (flags & 64) layer = this.diff(layer, LAYER_LINK_FIELDS) as EnvelopeLayer
    // The name is settled last, since a missing one is rebuilt from the finished layer's kind and
    // material.
    const name = this.#revision === 7 ? this.text() : undefined
    return { ...layer, name: name ?? linkLayerName(layer) }
  }

  #execution(): LayerExecution {
    // Modes 0 and 1 are both frames, 1 with cross members after it; 2 is masonry and 3 is log.
    const mode = this.byte()
    if (mode === 2) return { ...this.diff({}, MASONRY_LINK_FIELDS), mode: 'masonry' } as LayerExecution
    if (mode === 3) return { ...this.diff({}, LOG_LINK_FIELDS), mode: 'log' } as LayerExecution
    if (mode > 3) throw damagedLinkError()
    const frame = this.diff(FRAME_BASE, this.#revision >= 5 ? FRAME_FLANGE_LINK_FIELDS : FRAME_LINK_FIELDS)
    if (mode === 0) return { ...frame, mode: 'frame' } as LayerExecution
    const material = present(this.material())
    const cross = { ...this.diff(CROSS_MEMBER_BASE, CROSS_MEMBER_LINK_FIELDS), material }
    return { ...frame, mode: 'frame', cross } as LayerExecution
  }

  storedConstructions(currentKind: ConstructionKind): EnvelopeInput['constructions'] {
    const count = this.uint()
    // The current kind is not among the stored ones, so there can be at most one fewer than there
    // are kinds.
    if (count >= CONSTRUCTION_KINDS.length) throw damagedLinkError()
    const constructions: Partial<Record<ConstructionKind, StoredConstruction>> = {}
    for (let index = 0; index < count; index++) {
      const position = this.byte()
      const kind = present(CONSTRUCTION_KINDS[position])
      // A repeated kind would silently replace the earlier construction, so it counts as damage,
      // as does the current kind.
      if (kind === currentKind || constructions[kind]) throw damagedLinkError()
      const name = this.text() ?? DEFAULT_CONSTRUCTION_NAMES[kind]
      const areaM2 = this.number()
      // The kind's position goes into the ids, as in "link-2-0", which keeps them apart from the
      // "link-0" of the current construction.
      const layers = this.layers(`link-${position}`)
      constructions[kind] = { name, ...(areaM2 !== undefined && { areaM2 }), layers }
    }
    return count > 0 ? constructions : undefined
  }
}

type Header = { codebook: Codebook; revision: number; length: number }

function readHeader(body: Uint8Array): Header {
  const [header, next] = body as unknown as [number, number]
  // The first links had a second header byte for the codebook.
  if (header === 3 && next === 1) return { codebook: SHARE_CODEBOOK_V1, revision: 3, length: 2 }
  // The low half is the revision and the high half the codebook: 0x27 means revision 7 with the
  // second codebook.
  const revision = header & 15
  const version = header >> 4
  if (revision < 4 || revision > 7 || version < 1 || version > 2) throw unsupportedLinkError()
  return { codebook: version === 1 ? SHARE_CODEBOOK_V1 : SHARE_CODEBOOK_V2, revision, length: 1 }
}

function readConstruction(body: Uint8Array, settlementProfile: ClimateProfile | undefined): EnvelopeInput {
  const { codebook, revision, length } = readHeader(body)
  const reader = new ConstructionReader(body.subarray(length), codebook, revision)
  // Bits 0 to 2 hold the kind and bit 8 the operation condition, so 10 = 8 + 2 is kind 2 under
  // condition B.
  const kindByte = reader.byte()
  if (kindByte > 15) throw damagedLinkError()
  const kind = present(CONSTRUCTION_KINDS[kindByte & 7])
  const climate = reader.climate(settlementProfile)
  // The climate has to be read first: the outside temperature and humidity left out of a code come
  // from its coldest month.
  const conditions = reader.diff(linkBaselineConditions(climate), CONDITION_LINK_FIELDS)
  const name = revision === 7 ? reader.text() : undefined
  const layers = reader.layers('link')
  const constructions = revision === 7 ? reader.storedConstructions(kind) : undefined
  const input: unknown = {
    ...conditions,
    kind,
    operationCondition: kindByte & 8 ? 'B' : 'A',
    climate,
    name: name ?? DEFAULT_CONSTRUCTION_NAMES[kind],
    layers,
    ...(constructions && { constructions }),
  }
  // Left-over bytes mean that the fields were read with the wrong layout, even if each value
  // looked plausible.
  if (reader.remaining > 0 || !isEnvelopeInput(input)) throw damagedLinkError()
  return { ...input, climate: fixSavedClimate(input.climate) }
}

/** The construction of a share code. A code that refers to a settlement's climate needs that profile. */
export function decodeShareCode(text: string, settlementProfile?: ClimateProfile): EnvelopeInput {
  // Whatever the readers throw on malformed bytes becomes the one error for damage; only messages
  // that begin with the word for "unsupported" pass unchanged.
  try {
    return readConstruction(unpackShareCode(text), settlementProfile)
  } catch (error) {
    throw error instanceof Error && error.message.startsWith('Неподдерживаемая') ? error : damagedLinkError()
  }
}
