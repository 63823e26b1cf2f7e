/*
 * Draws one horizontal band of the section: a full-width rectangle with its label or details on
 * top, grouped under an optional accessible name.
 */
import type { ComponentProps, ReactNode } from 'react'
import type { BuildUpLayer } from '../build-up/build-up-layer.ts'
import { NamedPart } from './named-part.tsx'
import { CENTRE_X, SECTION_GEOMETRY } from './section-geometry.ts'
import styles from './section-view.module.css'

interface BandProps extends Omit<ComponentProps<'rect'>, 'children'> {
  layer: BuildUpLayer
  /** The accessible name. */
  name?: string
  /** What is drawn on it. */
  children?: ReactNode
}

/** One layer across the whole drawing. */
export function Band({ layer, name, children, ...rect }: BandProps) {
  // The caller's props are spread last on the rect, so a given height, fill or className wins;
  // children come later and paint over it.
  const { left, width, insulationHeight } = SECTION_GEOMETRY
  return (
    <NamedPart name={name} className={styles.band}>
      <rect data-build-up-layer={layer} x={left} width={width} height={insulationHeight} {...rect} />
      {children}
    </NamedPart>
  )
}

export function BandLabel({ y, children }: { y: number; children: string }) {
  return (
    <text x={CENTRE_X} y={y} className={styles.bandLabel}>
      {children}
    </text>
  )
}
