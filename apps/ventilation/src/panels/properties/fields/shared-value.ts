/** The value that all objects have; nothing when they differ. */
export function sharedValue<Item, Value>(
  items: readonly Item[],
  valueIn: (item: Item) => Value,
): Value | undefined {
  const [first, ...others] = items.map(valueIn)
  return others.every(value => value === first) ? first : undefined
}
