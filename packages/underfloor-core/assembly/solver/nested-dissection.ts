/**
 * George's nested dissection: the cells of both halves of a rectangle, each ordered in the same way, and then the line
 * between them. Eliminated in this order, n cells fill in n·log n entries, where row by row they would fill in n^1.5.
 */
export function nestedDissection(columns: i32, rows: i32): StaticArray<i32> {
  const order = new StaticArray<i32>(columns * rows)
  dissect(order, 0, columns, 0, 0, columns, rows)
  return order
}

/** Puts the cells of a rectangle into the order from `next` on, and gives the place after them. */
function dissect(
  order: StaticArray<i32>,
  next: i32,
  columns: i32,
  left: i32,
  bottom: i32,
  width: i32,
  height: i32,
): i32 {
  if (width === 0 || height === 0) return next
  if (width >= height) {
    const half = width / 2
    next = dissect(order, next, columns, left, bottom, half, height)
    next = dissect(order, next, columns, left + half + 1, bottom, width - half - 1, height)
    for (let row = bottom; row < bottom + height; row++) order[next++] = row * columns + left + half
  } else {
    const half = height / 2
    next = dissect(order, next, columns, left, bottom, width, half)
    next = dissect(order, next, columns, left, bottom + half + 1, width, height - half - 1)
    for (let column = left; column < left + width; column++)
      order[next++] = (bottom + half) * columns + column
  }
  return next
}
