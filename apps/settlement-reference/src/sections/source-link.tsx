/*
 * Shows the title of a source, as a link in a new tab if sourceLink finds an address, else as
 * plain text.
 */
import type { ReferenceSource } from '@marlox/climate-selector'
import { sourceLink, sourceTitle, unbroken } from './section-texts.ts'

export function SourceLink({ source }: { source: ReferenceSource }) {
  const address = sourceLink(source)
  const title = unbroken(sourceTitle(source))
  if (!address) return <span>{title}</span>
  return (
    <a href={address} target="_blank" rel="noreferrer">
      {title}
    </a>
  )
}
