import type { ComponentProps } from 'react'

interface NamedPartProps extends ComponentProps<'g'> {
  /** The accessible name; a part without one is only drawn. */
  name: string | undefined
}

export function NamedPart({ name, role = 'img', ...group }: NamedPartProps) {
  return <g role={name && role} aria-label={name} {...group} />
}
