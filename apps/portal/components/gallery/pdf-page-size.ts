const MAX_DENSITY = 2
const MAX_CANVAS_SIDE = 4096
const MAX_CANVAS_AREA = 8_000_000

interface PdfPageSize {
  /** Size on the page, CSS pixels. */
  width: number
  height: number
  /** Scale of the drawing in the canvas, which holds a bounded number of pixels whatever the zoom. */
  drawingScale: number
}

/** At zoom 1 a page is exactly as wide as the space available to it. */
export function pdfPageSize(
  page: { width: number; height: number },
  availableWidth: number,
  zoom: number,
  density: number,
): PdfPageSize {
  const scale = (availableWidth / page.width) * zoom
  const width = page.width * scale
  const height = page.height * scale
  const backing = Math.min(
    density || 1,
    MAX_DENSITY,
    MAX_CANVAS_SIDE / Math.max(width, height),
    Math.sqrt(MAX_CANVAS_AREA / (width * height)),
  )
  return { width, height, drawingScale: scale * backing }
}
