'use client'

import { RotateCcw, ZoomIn, ZoomOut } from 'lucide-react'

/**
 * Zoom is a factor, 1 being 100%. Both limits are whole multiples of the step, so stepping from 1
 * lands exactly on them.
 */
const MIN_ZOOM = 0.5
const MAX_ZOOM = 3
const ZOOM_STEP = 0.25

export function ZoomTools({ zoom, onChange }: { zoom: number; onChange: (zoom: number) => void }) {
  // The parent holds the zoom; this only reports the next value. The clamp matters for a zoom
  // between steps: from 2.9 a step up would give 3.15 and is reported as 3.
  const change = (step: number) => onChange(Math.min(MAX_ZOOM, Math.max(MIN_ZOOM, zoom + step)))
  return (
    <div className="qvr-zoom">
      <button
        type="button"
        className="qvr-tool"
        aria-label="Уменьшить"
        disabled={zoom <= MIN_ZOOM}
        onClick={() => change(-ZOOM_STEP)}
      >
        <ZoomOut size={18} aria-hidden />
      </button>
      <output>{Math.round(zoom * 100)}%</output>
      <button
        type="button"
        className="qvr-tool"
        aria-label="Увеличить"
        disabled={zoom >= MAX_ZOOM}
        onClick={() => change(ZOOM_STEP)}
      >
        <ZoomIn size={18} aria-hidden />
      </button>
      <button type="button" className="qvr-tool" aria-label="Вписать по ширине" onClick={() => onChange(1)}>
        <RotateCcw size={18} aria-hidden />
      </button>
    </div>
  )
}
