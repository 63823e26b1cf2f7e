import { HOURS_PER_MONTH } from './monthly-conditions.ts'

/** A point on the vapour-resistance axis of a section. */
export type MoistureNode = {
  /** Vapour resistance from the inside air, m²·h·Pa/mg; rises from node to node. */
  resistance: number
  /** Saturation pressure in each month, Pa; empty for the two end nodes. */
  saturation: ArrayLike<number>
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
  const rate = new Float64Array(count)
  // The pressure line: its nodes, and the slope that leads to each of them.
  const line = new Int32Array(count)
  const slope = new Float64Array(count)

  /** Fills `line` with the lower hull of every stretch between wet nodes; gives its length. */
  const drawLine = (): number => {
    let length = 1
    let stretchStart = 0
    line[0] = 0
    for (let node = 1; node < count; node++) {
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

  const snapshots = [stored.slice()]
  for (let month = 0; month < months; month++) {
    const season = month % 12
    pressure[0] = insidePa
    pressure[last] = outsidePa[season]!
    for (let node = 1; node < last; node++) pressure[node] = nodes[node]!.saturation[season]!

    let left = HOURS_PER_MONTH / 1e6
    for (let pass = 0; pass <= count && left > SHORTEST_STEP; pass++) {
      const length = drawLine()
      rate.fill(0)
      let step = left
      for (let position = 1; position < length - 1; position++) {
        const node = line[position]!
        const net = slope[position + 1]! - slope[position]!
        rate[node] = net
        // The step ends when the first wet node runs dry.
        if (net < 0 && stored[node]! > DRY_KG_M2) step = Math.min(step, stored[node]! / -net)
      }
      for (let node = 1; node < last; node++) {
        const amount = stored[node]! + rate[node]! * step
        stored[node] = amount < DRY_KG_M2 ? 0 : amount
      }
      left -= step
    }
    snapshots.push(stored.slice())
  }
  return snapshots
}
