import { FIRST_REMNANT, type ScoreVector } from '../search/score.ts'
import type { MaterialModel } from './material-model.ts'
import type { RemnantList } from './remnant-list.ts'

/**
 * Whether a plan that goes on from these pieces could have longer remnants than the best one. With boards of
 * one profile and all pieces placed, the free length of the boards to come is known; here it is gathered on
 * as few of them as possible.
 */
export function canHaveLongerRemnants(
  { sizes, capacities, kerfs, thresholds }: MaterialModel,
  profile: number,
  counts: Int32Array,
  boardsToCome: number,
  remnants: RemnantList,
  bestScore: ScoreVector,
): boolean {
  const kerf = kerfs[profile]!
  const room = capacities[profile]! + kerf
  let length = 0
  let smallest = 0
  for (let group = 0; group < sizes.length; group++) {
    if (counts[group] === 0) continue
    length += counts[group]! * (sizes[group]! + kerf)
    smallest = sizes[group]! + kerf
  }
  let free = boardsToCome * room - length
  let known = 0
  for (let place = FIRST_REMNANT; place < bestScore.length - 1; place++) {
    const best = bestScore[place]!
    const gathered = Math.min(free, room - smallest)
    const remnant = gathered - kerf
    const next = remnant > 0 && remnant >= thresholds[profile]! ? remnant : 0
    const longest = Math.max(next, remnants.at(known))
    if (longest !== -best) return longest > -best
    if (longest === 0) return false
    if (remnants.at(known) >= next) known++
    else free -= gathered
  }
  return false
}
