/*
 * Draws the cursors that stand in for the system's or accompany it. DrawnCursor pins a glyph at
 * the cursor's point, and Glyph picks the icon by kind, adding a small sign where the modifiers or
 * a copy change what the tool does.
 */
import { classNames } from '@marlox/ui'
import { Hand, Minus, MousePointer2, Move, Orbit, Plus } from 'lucide-react'
import type { ReactNode } from 'react'
import type { ScreenPoint } from '../../scene/screen/projector.ts'
import { toolIcons } from '../../tool-icons.ts'
import type { Cursor } from './overlay-state.ts'
import styles from './overlays.module.css'

/** Puts the top left corner of its content at a point of the viewport. */
export function Pinned({ at, name, children }: { at: ScreenPoint; name: string; children: ReactNode }) {
  return (
    <div className={styles.pinned} style={{ translate: `${at.x}px ${at.y}px` }} data-overlay={name}>
      {children}
    </div>
  )
}

export function DrawnCursor({ cursor }: { cursor: Cursor }) {
  return (
    <Pinned at={cursor.at} name={`${cursor.kind}-cursor`}>
      <Glyph cursor={cursor} />
    </Pinned>
  )
}

function Glyph({ cursor }: { cursor: Cursor }) {
  // Pinned places the top left corner, so any shift that puts an icon's hot spot on the point has
  // to come from its class.
  switch (cursor.kind) {
    case 'orbit':
      return <Orbit size={25} className={styles.navigation} />
    case 'pan':
      return <Hand size={25} className={styles.navigation} />
    case 'anchor':
      return <MousePointer2 size={19} className={styles.arrow} />
    case 'select':
      return (
        <>
          <MousePointer2 size={22} className={styles.arrow} />
          {cursor.mode !== 'replace' && <Sign minus={cursor.mode === 'subtract'} />}
        </>
      )
    case 'move':
      return (
        <>
          <Move size={22} className={styles.centred} />
          {cursor.copying && <Sign />}
        </>
      )
    case 'badge': {
      // The cast hides that a tool may have no icon of its own; it then gets the component's.
      const Icon = toolIcons[cursor.tool as keyof typeof toolIcons] ?? toolIcons.component
      return <span className={styles.badge}>{cursor.calibrating ? 'M' : <Icon size={14} />}</span>
    }
  }
}

function Sign({ minus }: { minus?: boolean }) {
  // Without the property the sign is a plus, as for a copying move. A selection asks for a minus
  // only when it subtracts, and shows no sign at all when it replaces.
  const Icon = minus ? Minus : Plus
  return <Icon size={14} strokeWidth={3.5} className={classNames(styles.sign, minus && styles.minus)} />
}
