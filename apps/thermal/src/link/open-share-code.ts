/*
 * Opens a share code, loading the settlement climate first when the code names one. The opening
 * bytes are read in advance to find that reference. Other codes go straight to decoding, without a
 * fetch.
 */
import { validDatasetVersion } from '@marlox/climate-selector'
import { fetchSettlementProfile } from '@marlox/climate-selector/settlement-climate'
import type { EnvelopeInput } from '@marlox/thermal-core'
import { decodeShareCode, unpackShareCode } from './decode-share-code.ts'
import { damagedLinkError, MissingClimateError } from './link-errors.ts'
import { ShareCodeReader } from './share-code-reader.ts'

const SETTLEMENT_HEADERS = [22, 23, 38, 39]

/** The settlement climate that a code refers to, if it does. */
function settlementReference(text: string): { code: number; version: string } | undefined {
  const reader = new ShareCodeReader(unpackShareCode(text))
  // The header and the mark after the skipped byte must both fit; otherwise the code is decoded
  // without a profile.
  if (!SETTLEMENT_HEADERS.includes(reader.byte())) return undefined
  reader.byte()
  if (reader.byte() !== 1) return undefined
  const version = reader.text()
  const code = reader.uint()
  if (!validDatasetVersion(version) || code === 0) throw damagedLinkError()
  return { code, version }
}

/** The construction of a share code, with the settlement climate that it refers to. */
export async function openShareCode(text: string): Promise<EnvelopeInput> {
  const settlement = settlementReference(text)
  if (!settlement) return decodeShareCode(text)
  // A failed load gets its own error type, so callers can tell it from a damaged link.
  const profile = await fetchSettlementProfile(settlement.code, settlement.version).catch((error: Error) => {
    throw new MissingClimateError(error.message)
  })
  return decodeShareCode(text, profile)
}
