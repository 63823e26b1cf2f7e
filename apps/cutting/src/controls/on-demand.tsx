import { type ReactNode, useEffect, useState } from 'react'

interface OnDemandProps<Module> {
  load: () => Promise<Module>
  /** Shown while the chunk loads. */
  waiting: ReactNode
  /** Shown when it cannot be loaded. The next showing of this view tries again. */
  failure: ReactNode
  children: (module: Module) => ReactNode
}

/** A view from a chunk of its own. The page around it stays whatever becomes of the chunk. */
export function OnDemand<Module>({ load, waiting, failure, children }: OnDemandProps<Module>) {
  const [outcome, setOutcome] = useState<{ module: Module } | 'failed'>()
  useEffect(() => {
    load().then(
      module => setOutcome({ module }),
      () => setOutcome('failed'),
    )
  }, [load])
  if (!outcome) return waiting
  return outcome === 'failed' ? failure : children(outcome.module)
}
