import type { ScenePrimitive } from './primitive.ts'

/**
 * What is new or other in a list, and what has gone from it. The lists are compared place by place: from one
 * pointer frame to the next nearly every primitive keeps its place, and is then passed without a look-up.
 */
export function differences(
  before: readonly ScenePrimitive[],
  after: readonly ScenePrimitive[],
): { arrived: ScenePrimitive[]; departedIds: string[] } {
  const newcomers: ScenePrimitive[] = []
  const displaced = new Map<string, ScenePrimitive>()
  for (let place = 0; place < Math.max(before.length, after.length); place++) {
    const old = before[place]
    const next = after[place]
    if (isSamePrimitive(old, next)) continue
    if (old) displaced.set(old.id, old)
    if (next) newcomers.push(next)
  }
  const arrived = newcomers.filter(primitive => !isSamePrimitive(displaced.get(primitive.id), primitive))
  for (const { id } of newcomers) displaced.delete(id)
  return { arrived, departedIds: [...displaced.keys()] }
}

/** Points are compared as references: the document shares them until they change. */
function isSamePrimitive(a?: ScenePrimitive, b?: ScenePrimitive): boolean {
  if (a === b || !a || !b) return a === b
  let field: keyof ScenePrimitive
  for (field in a) if (a[field] !== b[field]) return false
  for (field in b) if (!(field in a)) return false
  return true
}
