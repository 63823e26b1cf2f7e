import { isPositive } from '../../numbers.ts'
import type { OpeningKind, WallOpening } from '../types.ts'

type OfKind = Pick<WallOpening, 'kind'>

const AUTOMATIC_NAME = /^(Окно|Проём)\s+(\d+)$/

export function openingKindLabel({ kind }: OfKind): string {
  return kind === 'window' ? 'Окно' : 'Проём'
}

export function openingKindGenitive({ kind }: OfKind): string {
  return kind === 'window' ? 'окна' : 'проёма'
}

export function openingDisplayName(opening: WallOpening): string {
  return opening.name?.trim() || openingKindLabel(opening)
}

/** Openings may share a name only while their type codes are equal. */
export function openingTypeCode({ kind, widthMm, heightMm, thermalResistance }: WallOpening): string {
  const resistance = isPositive(thermalResistance) ? thermalResistance : '—'
  return `${kind}:${Math.round(widthMm)}:${Math.round(heightMm)}:${resistance}`
}

/** Hands out "Окно 3" and the like, always above every number that it has seen. */
export class OpeningNamer {
  // A typed name may hold a number too large for a float to count on from.
  readonly #highest = new Map<string, bigint>()

  constructor(openings: readonly WallOpening[] = []) {
    for (const { name } of openings) if (name) this.see(name)
  }

  see(name: string): void {
    const [, label, digits] = AUTOMATIC_NAME.exec(name.trim()) ?? []
    if (label && digits && BigInt(digits) > this.#highestOf(label)) this.#highest.set(label, BigInt(digits))
  }

  next(kind: OpeningKind): string {
    const label = openingKindLabel({ kind })
    const number = this.#highestOf(label) + 1n
    this.#highest.set(label, number)
    return `${label} ${number}`
  }

  #highestOf(label: string): bigint {
    return this.#highest.get(label) ?? 0n
  }
}

export function nextOpeningName(openings: readonly WallOpening[], kind: OpeningKind): string {
  return new OpeningNamer(openings).next(kind)
}

/** The opening with its optional fields cleaned; the very same record when they already are. */
export function normalizeOpening(opening: WallOpening): WallOpening {
  const { name, thermalResistance, fillVisible, ...rest } = opening
  const isDoorway = opening.kind === 'opening'
  const cleaned: WallOpening = rest
  if (isDoorway) cleaned.sillHeightM = 0
  if (name?.trim()) cleaned.name = name.trim()
  if (isPositive(thermalResistance)) cleaned.thermalResistance = thermalResistance
  if (isDoorway && fillVisible === false) cleaned.fillVisible = false

  const unchanged =
    cleaned.name === name &&
    cleaned.sillHeightM === opening.sillHeightM &&
    Object.keys(cleaned).length === Object.keys(opening).length
  return unchanged ? opening : cleaned
}

/** Cleans every opening, and names anew those without a name or with the name of another type. */
export function normalizeOpenings(openings: readonly WallOpening[]): WallOpening[] {
  const namer = new OpeningNamer()
  const typeByName = new Map<string, string>()
  return openings.map(normalizeOpening).map(opening => {
    const type = openingTypeCode(opening)
    const name =
      opening.name && (typeByName.get(opening.name) ?? type) === type
        ? opening.name
        : namer.next(opening.kind)
    namer.see(name)
    typeByName.set(name, type)
    return name === opening.name ? opening : { ...opening, name }
  })
}
