import {
  type CuttingDraft,
  fromTenths,
  MAX_ROW_PIECES,
  materialIdOf,
  type PartRow,
  toTenths,
} from '@marlox/cutting-core'

/** A part may be no shorter than this fraction of the longest stock of its material: 0.5 %. */
const SHORTEST_PART_DIVISOR = 200

/** The least length in millimetres of each part that is too short, by its id, in table order. */
export type ShortParts = ReadonlyMap<string, number>

export class ShortPartError extends Error {
  readonly issues: ShortParts

  constructor(issues: ShortParts) {
    super('Длина выделенных деталей меньше допустимой. Исправьте её перед расчётом.')
    this.issues = issues
  }
}

export function isLength(lengthMm: number | null): lengthMm is number {
  return lengthMm !== null && Number.isFinite(lengthMm) && lengthMm > 0
}

/** Whether the row's quantity lets it take part in a calculation. */
export function isCountedPart({ quantity }: PartRow): boolean {
  return quantity !== null && Number.isInteger(quantity) && quantity >= 1 && quantity <= MAX_ROW_PIECES
}

/** In tenths of a millimetre. Warehouse rows count only while this session holds them. */
function longestStockByMaterial(draft: CuttingDraft, session: string | undefined): Map<string, number> {
  const longest = new Map<string, number>()
  for (const { warehouse, lengthMm, quantity, material } of draft.stocks) {
    if (warehouse && (!session || warehouse.sessionId !== session)) continue
    if (!isLength(lengthMm)) continue
    if (quantity !== null && !(Number.isInteger(quantity) && quantity >= -1)) continue
    const id = materialIdOf(material)
    longest.set(id, Math.max(longest.get(id) ?? 0, toTenths(lengthMm)))
  }
  return longest
}

/** Tests the parts with the given ids, or without them all that take part in a calculation. */
export function shortPartLimits(
  draft: CuttingDraft,
  session: string | undefined,
  ids?: ReadonlySet<string>,
): ShortParts {
  const longest = longestStockByMaterial(draft, session)
  const limits = new Map<string, number>()
  for (const part of draft.parts) {
    if (!(ids ? ids.has(part.id) : isCountedPart(part)) || !isLength(part.lengthMm)) continue
    const minimum = Math.ceil((longest.get(materialIdOf(part.material)) ?? 0) / SHORTEST_PART_DIVISOR)
    if (toTenths(part.lengthMm) < minimum) limits.set(part.id, fromTenths(minimum))
  }
  return limits
}
