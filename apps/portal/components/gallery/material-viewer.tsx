'use client'

import { ChevronLeft, ChevronRight, Download, ExternalLink } from 'lucide-react'
import Image from 'next/image'
import { useState } from 'react'
import type { StageMaterial } from '../../content/disciplines.ts'
import { PdfViewer } from './pdf-viewer.tsx'
import { ZoomTools } from './zoom-tools.tsx'

interface MaterialViewerProps {
  materials: StageMaterial[]
  /**
   * Has to point at an existing file. The viewer keeps no copy of it and asks the parent to change
   * it.
   */
  index: number
  onIndexChange: (index: number) => void
}

/** Steps from file to file and shows each one. */
export default function MaterialViewer({ materials, index, onIndexChange }: MaterialViewerProps) {
  // The assertion relies on the parent's index being valid. The buttons keep it so by being
  // disabled at both ends: with five files, index 0 has no step back and index 4 no step forward.
  const material = materials[index]!
  // A kind other than 'pdf' is treated as an image.
  const FileViewer = material.kind === 'pdf' ? PdfViewer : ImageViewer
  // The key on FileViewer forces a new instance for another file, so zoom, page number and loading
  // state start over. Without it, two neighbouring images would share one state, and the second
  // could inherit an error or a zoom from the first. The caption falls back to the title when the
  // file has none.
  return (
    <div className="qvr-viewer">
      <div className="qvr-viewer-bar">
        <button
          type="button"
          className="qvr-tool"
          aria-label="Предыдущий файл"
          disabled={index === 0}
          onClick={() => onIndexChange(index - 1)}
        >
          <ChevronLeft size={20} aria-hidden />
        </button>
        <button
          type="button"
          className="qvr-tool"
          aria-label="Следующий файл"
          disabled={index === materials.length - 1}
          onClick={() => onIndexChange(index + 1)}
        >
          <ChevronRight size={20} aria-hidden />
        </button>
        <h3>{material.title}</h3>
        <a href={material.src} target="_blank" rel="noopener noreferrer">
          <ExternalLink size={16} aria-hidden /> Оригинал
        </a>
        <a href={material.src} download>
          <Download size={16} aria-hidden /> Скачать
        </a>
      </div>
      <FileViewer key={material.id} material={material} />
      <p className="qvr-viewer-caption">{material.caption ?? material.title}</p>
    </div>
  )
}

/**
 * The image element is rendered from the start, since its own load and error events are what end
 * the loading state. After an error it stays mounted but hidden, and the alert takes its place.
 */
function ImageViewer({ material }: { material: StageMaterial }) {
  // A factor of the width of the scroll area: 1 fills it, and 1.5 becomes 150%, which overflows
  // and is reached by scrolling. The height follows automatically, so the 1600 by 1200 given to
  // Image does not distort a file of another shape.
  const [zoom, setZoom] = useState(1)
  const [state, setState] = useState<'loading' | 'ready' | 'error'>('loading')
  return (
    <>
      <div className="qvr-viewer-tools">
        <span>Изображение</span>
        <ZoomTools zoom={zoom} onChange={setZoom} />
      </div>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it */}
      <section className="qvr-viewer-area" tabIndex={0} aria-label="Изображение, область прокрутки">
        {state === 'loading' && (
          <p className="qvr-viewer-state" role="status">
            Загружаем изображение…
          </p>
        )}
        {state === 'error' && (
          <p className="qvr-viewer-state" role="alert">
            Не удалось открыть изображение. Попробуйте открыть оригинал.
          </p>
        )}
        <Image
          src={material.src}
          alt={material.title}
          width={1600}
          height={1200}
          loading="eager"
          unoptimized
          hidden={state === 'error'}
          style={{ width: `${zoom * 100}%`, height: 'auto' }}
          onLoad={() => setState('ready')}
          onError={() => setState('error')}
        />
      </section>
    </>
  )
}
