import { useLayoutEffect, useRef, useState } from 'react'
import styles from './build-up-connectors.module.css'
import { FIELDS_COLUMN_CLASS } from './build-up-layer.ts'
import { type Connection, measureConnections } from './measure-connections.ts'

/** Thin lines over its parent that show which field sets which layer. `revision` changes with the floor. */
export function BuildUpConnectors({ revision }: { revision: string }) {
  const layer = useRef<SVGSVGElement>(null)
  const [connections, setConnections] = useState<Connection[]>([])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another floor has other bands, even at the same size
  useLayoutEffect(() => {
    const workspace = layer.current?.parentElement
    if (!workspace) return
    return watchLayout(workspace, () => {
      const measured = measureConnections(workspace)
      setConnections(shown => (JSON.stringify(shown) === JSON.stringify(measured) ? shown : measured))
    })
  }, [revision])

  return (
    <svg ref={layer} className={styles.lines} aria-hidden="true">
      {connections.map(({ kind, points }) => (
        <polyline key={kind} data-connection={kind} points={points} />
      ))}
    </svg>
  )
}

/** Calls `measure` in the frame after anything that may move a row or a band, until the returned function is called. */
function watchLayout(workspace: Element, measure: () => void): () => void {
  let frame = 0
  const schedule = () => {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(measure)
  }
  const sizes = new ResizeObserver(schedule)
  const drawing = workspace.querySelector('[data-build-up-layer]')?.closest('svg')
  for (const element of [workspace, workspace.querySelector(`.${FIELDS_COLUMN_CLASS}`), drawing]) {
    if (element) sizes.observe(element)
  }
  const listening = new AbortController()
  window.addEventListener('resize', schedule, { signal: listening.signal })
  document.fonts.addEventListener('loadingdone', schedule, { signal: listening.signal })
  schedule()
  return () => {
    sizes.disconnect()
    listening.abort()
    cancelAnimationFrame(frame)
  }
}
