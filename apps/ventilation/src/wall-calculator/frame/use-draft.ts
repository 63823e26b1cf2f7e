import {
  CONSTRUCTION_KINDS,
  draftConstruction,
  type EnvelopeInput,
  readDraftText,
  writeDraft,
} from '@marlox/thermal-core'
import { pageStorage } from '@marlox/ui'
import { useEffect, useState } from 'react'
import type { InputProps } from '../wall-calculation.ts'

/** Takes the draft shared with the thermal calculator and keeps it up to date. Tells whether the last write worked. */
export function useDraft({ input, setInput }: InputProps): boolean {
  const [read, setRead] = useState(false)
  const [kept, setKept] = useState(true)

  useEffect(() => {
    const frame = requestAnimationFrame(() => {
      const draft = draftConstruction(readDraftText(pageStorage) ?? null)
      if (draft) setInput(() => draft)
      setRead(true)
    })
    return () => cancelAnimationFrame(frame)
  }, [setInput])

  useEffect(() => {
    if (read) setKept(writeDraft(pageStorage, asDraft(input)))
  }, [read, input])

  return kept
}

/**
 * The thermal calculator keeps further constructions by their kinds and refuses a draft that has two of one kind.
 * One whose kind has been chosen here goes under a free kind, so that it is not lost.
 */
function asDraft(input: EnvelopeInput): EnvelopeInput {
  const { [input.kind]: displaced, ...others } = input.constructions ?? {}
  if (!displaced) return input
  const freeKind = CONSTRUCTION_KINDS.find(kind => !input.constructions?.[kind])!
  return { ...input, constructions: { ...others, [freeKind]: displaced } }
}
