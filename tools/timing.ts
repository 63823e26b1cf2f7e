/** Median time of some runs after a warm-up of a third as many, ms. */
export function medianMs(run: () => unknown, runs = 60): number {
  for (let warmUp = 0; warmUp < runs / 3; warmUp++) run()
  const times = Array.from({ length: runs }, () => {
    const start = performance.now()
    run()
    return performance.now() - start
  }).sort((a, b) => a - b)
  return times[runs >> 1]!
}
