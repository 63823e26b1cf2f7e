/** Runs a function again only when one of its arguments is another than the last time. */
export function keepLast<Inputs extends unknown[], Outcome>(
  run: (...inputs: Inputs) => Outcome,
): (...inputs: Inputs) => Outcome {
  let last: { inputs: Inputs; outcome: Outcome } | undefined
  return (...inputs) => {
    if (!last?.inputs.every((input, index) => input === inputs[index]))
      last = { inputs, outcome: run(...inputs) }
    return last!.outcome
  }
}
