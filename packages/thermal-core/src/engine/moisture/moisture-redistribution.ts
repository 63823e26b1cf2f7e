import { HOURS_PER_MONTH } from './monthly-conditions.ts'

/** A point on the vapour-resistance axis of a section. */
export type MoistureNode = {
  /** Vapour resistance from the inside air, m²·h·Pa/mg; rises from node to node. */
  resistance: number
  /** Saturation pressure in each month, Pa; empty for the two end nodes. */
  saturation: number[]
  /** Ids of the layers that share the moisture stored here. */
  owners: string[]
}

/** Less than this is dry, kg/m². */
const DRY_KG_M2 = 1e-12
/** A shorter rest of a month is not worth a step; months here are in 10⁶ hours. */
const SHORTEST_STEP = 1e-15

/**
 * Lets moisture condense, move and dry over the months from a dry start. Wet nodes stand at saturation; between them
 * the vapour pressure takes the tightest line that nowhere exceeds it. Gives the amount at every node, kg/m², at the
 * start and after each month. The first and last node are the air on either side.
 */
export function redistributeMoisture(
  nodes: readonly MoistureNode[],
  insidePa: number,
  outsidePa: readonly number[],
  months = 60,
): Float64Array[] {
  const count = nodes.length
  const last = count - 1
  const resistance = Float64Array.from(nodes, node => node.resistance)
  const pressure = new Float64Array(count)
  const stored = new Float64Array(count)
  // The pressure line: its nodes, and the slope that leads to each of them.
  const line = new Int32Array(count)
  const slope = new Float64Array(count)

  /** Keeps, of so many nodes in `line`, the lower hull of every stretch between wet nodes; gives its length. */
  const tightenLine = (candidates: number): number => {
    let length = 1
    let stretchStart = 0
    for (let candidate = 1; candidate < candidates; candidate++) {
      const node = line[candidate]!
      let rise = 0
      for (;;) {
        const end = line[length - 1]!
        rise = (pressure[node]! - pressure[end]!) / (resistance[node]! - resistance[end]!)
        if (length - 1 === stretchStart || slope[length - 1]! < rise) break
        length--
      }
      line[length] = node
      slope[length] = rise
      if (stored[node]! > DRY_KG_M2) stretchStart = length
      length++
    }
    return length
  }

  /** Lets moisture move at pressures that stand still, so that a node which has left the line does not come back. */
  const passMonth = (): void => {
    for (let node = 0; node < count; node++) line[node] = node
    let length = count
    let left = HOURS_PER_MONTH / 1e6
    for (let pass = 0; pass <= count && left > SHORTEST_STEP; pass++) {
      length = tightenLine(length)
      let step = left
      for (let position = 1; position < length - 1; position++) {
        const node = line[position]!
        const net = slope[position + 1]! - slope[position]!
        // The step ends when the first wet node runs dry.
        if (net < 0 && stored[node]! > DRY_KG_M2) step = Math.min(step, stored[node]! / -net)
      }
      for (let position = 1; position < length - 1; position++) {
        const node = line[position]!
        const amount = stored[node]! + (slope[position + 1]! - slope[position]!) * step
        stored[node] = amount < DRY_KG_M2 ? 0 : amount
      }
      left -= step
    }
  }

  const snapshots = [stored.slice()]
  for (let month = 0; month < months; month++) {
    const season = month % 12
    // The climate repeats, so a year that starts as the last one did goes as that one went.
    if (season === 0 && month > 0 && sameAmounts(stored, snapshots[month - 12]!)) break
    pressure[0] = insidePa
    pressure[last] = outsidePa[season]!
    for (let node = 1; node < last; node++) pressure[node] = nodes[node]!.saturation[season]!
    passMonth()
    snapshots.push(stored.slice())
  }
  while (snapshots.length <= months) snapshots.push(snapshots.at(-12)!)
  return snapshots
}

function sameAmounts(first: Float64Array, second: Float64Array): boolean {
  return first.every((amount, node) => amount === second[node])
}
