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

/** The median of so many samples that measure themselves, one after the other. */
export async function medianOf(
  samples: number,
  measure: (sample: number) => Promise<number>,
): Promise<number> {
  const times: number[] = []
  for (let sample = 0; sample < samples; sample++) times.push(await measure(sample))
  return times.sort((a, b) => a - b)[samples >> 1]!
}
