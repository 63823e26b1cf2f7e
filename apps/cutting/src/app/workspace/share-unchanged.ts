type Tree = Record<string, unknown>

const isTree = (value: unknown): value is Tree => typeof value === 'object' && value !== null

/**
 * A tree equal to `next` in which everything that `previous` holds unchanged is the very same object. The database
 * gives a whole new copy at every commit; with this, views can tell by identity what has changed.
 */
export function shareUnchanged<Value>(previous: unknown, next: Value): Value {
  if (previous === next || !isTree(previous) || !isTree(next)) return next
  if (Array.isArray(previous) !== Array.isArray(next)) return next
  const fields = Object.keys(next)
  const shared = (Array.isArray(next) ? [] : {}) as Tree
  let unchanged = fields.length === Object.keys(previous).length
  for (const field of fields) {
    shared[field] = shareUnchanged(previous[field], next[field])
    unchanged &&= shared[field] === previous[field] && field in previous
  }
  return (unchanged ? previous : shared) as Value
}
