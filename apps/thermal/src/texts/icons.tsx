/*
 * Supplies the icons for layer kinds, execution modes and construction kinds, partly from
 * lucide-react and partly drawn here. The drawn ones pass through one factory, so they share a
 * 24-unit grid and stroke style and take the text colour around them.
 */
import type { ConstructionKind, LayerKind } from '@marlox/thermal-core'
import { ArrowRight, BrickWall, House, Layers, Wind } from 'lucide-react'
import type { ComponentType, ReactNode, SVGAttributes } from 'react'
import type { ExecutionMode } from './layer-kinds.ts'

type Icon = ComponentType<{ size?: number } & SVGAttributes<SVGSVGElement>>

function drawnIcon(drawing: ReactNode): Icon {
  // The caller's attributes are spread last, so they override the defaults above them, aria-hidden
  // included.
  return ({ size = 17, ...attributes }) => (
    <svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={1.6}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
      {...attributes}
    >
      {drawing}
    </svg>
  )
}

/** Two plates with three studs between them. */
const FrameIcon = drawnIcon(
  <>
    <rect x={3} y={4} width={18} height={3} />
    <rect x={3} y={17} width={18} height={3} />
    <path d="M5 7v10M12 7v10M19 7v10" />
  </>,
)

/** Three logs, one upon the other. */
const LogWallIcon = drawnIcon(
  [4.5, 12, 19.5].map(y => (
    <g key={y}>
      <circle cx={12} cy={y} r={3.5} />
      <circle cx={12} cy={y} r={1.2} strokeWidth={1} />
    </g>
  )),
)

/** A piece of wall, seen from its corner. */
const WallIcon = drawnIcon(<path d="M4 8h11v12H4zM4 8l5-4h11v12l-5 4M15 8l5-4" />)

/**
 * Partial on purpose of the lookup below: 'heterogeneous' and 'ventilated-gap' have no entry and
 * get the arrow.
 */
const LAYER_KIND_ICONS: Partial<Record<LayerKind, Icon>> = {
  solid: WallIcon,
  frame: FrameIcon,
  'cross-frame': FrameIcon,
  masonry: BrickWall,
  log: LogWallIcon,
  membrane: Layers,
  'air-gap': Wind,
}

export function LayerKindIcon({ kind, size = 15 }: { kind: LayerKind; size?: number }) {
  const Icon = LAYER_KIND_ICONS[kind] ?? ArrowRight
  return <Icon size={size} aria-hidden />
}

export function ExecutionModeIcon({ mode }: { mode: ExecutionMode }) {
  // Works without a mapping because the execution modes 'solid', 'frame', 'masonry' and 'log' are
  // layer kinds as well.
  return <LayerKindIcon kind={mode} size={17} />
}

const FloorIcon = drawnIcon(<path d="M3 9h18v6H3zM7 9l-3 6M12 9l-3 6M17 9l-3 6M21 11l-2.5 4" />)

export function ConstructionKindIcon({ kind, size = 16 }: { kind: ConstructionKind; size?: number }) {
  // Whatever is neither a wall nor a roof gets the floor icon, a newly added kind too.
  const Icon = kind === 'wall' ? WallIcon : kind === 'roof' ? House : FloorIcon
  return <Icon size={size} />
}
