import type { ReferenceSource } from '@marlox/climate-selector'
import { sourceLink, sourceTitle } from './section-texts.ts'

export function SourceLink({ source }: { source: ReferenceSource }) {
  const address = sourceLink(source)
  if (!address) return <span>{sourceTitle(source)}</span>
  return (
    <a href={address} target="_blank" rel="noreferrer">
      {sourceTitle(source)}
    </a>
  )
}
