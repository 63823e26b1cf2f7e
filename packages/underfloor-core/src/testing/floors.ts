/*
 * Sample inputs for tests, which spread them and change single fields; the heavy floor is itself
 * built on the plain one.
 */
import type { SectionInput, SelectionRequest } from '../contract.ts'

export const PLAIN_FLOOR: SectionInput = {
  pipeDiameterMm: 16,
  pipeWallMm: 2,
  spacingMm: 150,
  supplyC: 45,
  returnC: 35,
  airAboveC: 20,
  airBelowC: 20,
  screedMm: 70,
  insulationMm: 50,
}

/** Every layer that a floor can have, at the widest spacing. */
export const HEAVY_FLOOR: SectionInput = {
  ...PLAIN_FLOOR,
  pipeDiameterMm: 20,
  spacingMm: 400,
  covering: { kind: 'tile', thicknessMm: 11 },
  slab: { kind: 'hollowCore', thicknessMm: 220 },
  insulationBelowSlab: { kind: 'stoneWool', thicknessMm: 150 },
}

/**
 * All four choices are left to the search, for 100 W/m² over 16 m² with a ripple of at most 4 °C.
 */
export const FREE_SELECTION: SelectionRequest = {
  auto: { pipe: true, spacing: true, supply: true, delta: true },
  layout: 'spiral',
  maxRippleC: 4,
  areaM2: 16,
  loadWm2: 100,
}
