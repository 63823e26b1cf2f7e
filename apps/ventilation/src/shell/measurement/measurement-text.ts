import type { Measurement } from '@marlox/ventilation-core'
import type { TypedMeasurement } from '../command-bus.ts'

type InputKind = Measurement['inputKind']
type Values = Omit<TypedMeasurement, 'axisOnly'>

const PAIR_KINDS: InputKind[] = ['window-size', 'window-position', 'opening-size']
const KINDS_WITH_ZERO: InputKind[] = ['opening-position', 'wall-anchor', 'wall-anchor-end', 'wall-clearance']
/** How one begins a length in metres. A wall of so few millimetres takes a semicolon before its angle. */
const METRES = /^\d{1,2}[.,]/

export function formatMeasurementText(measurement: Measurement | undefined): string {
  if (measurement?.valueMm === undefined) return ''
  const { valueMm, secondaryValueMm, angleDeg, inputKind } = measurement
  const paired = PAIR_KINDS.includes(inputKind) || inputKind === 'opening-position'
  const second = paired ? secondaryValueMm : inputKind === 'wall-vector' ? angleDeg : undefined
  return second === undefined ? String(valueMm) : `${valueMm}; ${second}`
}

/** Whether the key begins a value. */
export function beginsValue(key: string): boolean {
  return /^[\d.,;:−-]$/.test(key)
}

/** Drops blanks and units only: without any other character the digits around it would make another number. */
export function filterMeasurementText(text: string, inputKind: InputKind): string {
  const bare = text.replace(/\s|мм|mm|°/gi, '')
  return PAIR_KINDS.includes(inputKind) ? bare.replace(/;.*;/, ';') : bare
}

/** Whether the text holds what no value of the kind has. */
export function isMisspelt(text: string, inputKind: InputKind): boolean {
  const separators = inputKind === 'wall-vector' ? /[.,;:]/g : PAIR_KINDS.includes(inputKind) ? /;/g : ''
  return /[^\d\s]/.test(text.replace(separators, '')) || (inputKind === 'wall-vector' && METRES.test(text))
}

export function parseMeasurementText(text: string, inputKind: InputKind): Values | undefined {
  if (inputKind === 'wall-vector') return parseWallVectorInput(text)
  if (inputKind === 'window-position') return parseSizePairInput(text)
  if (PAIR_KINDS.includes(inputKind)) {
    const size = parseSizePairInput(text)
    return size?.valueMm && size.secondaryValueMm ? size : undefined
  }
  const valueMm = wholeNumber(text)
  if (valueMm === undefined || (valueMm === 0 && !KINDS_WITH_ZERO.includes(inputKind))) return undefined
  return { valueMm }
}

/** Any separator ends the length, so that "2500.45" on the numeric pad is 2500 mm at 45°. */
function parseWallVectorInput(text: string): Values | undefined {
  const [, length = '', angle] = /^(\d+)(?:[.,;:](\d+(?:[.,]\d+)?))?$/.exec(text.replace(/\s/g, '')) ?? []
  const valueMm = wholeNumber(length)
  if (!valueMm || METRES.test(text)) return undefined
  if (angle === undefined) return { valueMm }
  const angleDeg = Number(angle.replace(',', '.'))
  return Number.isFinite(angleDeg) ? { valueMm, angleDeg } : undefined
}

function parseSizePairInput(text: string): Values | undefined {
  const parts = text.split(';').map(part => part.trim())
  if (parts.length > 2 || parts.some(part => part !== '' && wholeNumber(part) === undefined)) return undefined
  const [valueMm, secondaryValueMm] = parts.map(wholeNumber)
  if (valueMm === undefined && secondaryValueMm === undefined) return undefined
  return { valueMm, secondaryValueMm }
}

function wholeNumber(text: string): number | undefined {
  const value = /^\s*\d+\s*$/.test(text) ? Number(text) : Number.NaN
  return Number.isSafeInteger(value) ? value : undefined
}
