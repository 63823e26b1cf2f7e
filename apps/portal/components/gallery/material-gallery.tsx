'use client'

import { ModalDialog } from '@marlox/ui'
import { FileText, Maximize2 } from 'lucide-react'
import Image from 'next/image'
import { type CSSProperties, type ReactNode, useEffect, useState } from 'react'
import type { StageId, StageMaterial } from '../../content/disciplines.ts'
import type MaterialViewer from './material-viewer.tsx'
import { StageIcon } from './stage-icon.tsx'

/**
 * Caption of the empty gallery for each stage. EmptyGallery falls back to the output text if it is
 * handed a stage that has no entry here.
 */
const FORMATS: Record<StageId, string> = {
  input: 'ПЛАНЫ И ПОДЛОЖКИ',
  process: 'СКРИНШОТЫ МОДЕЛИ',
  output: 'ЧЕРТЕЖИ И ОТЧЁТЫ',
}

interface MaterialGalleryProps {
  materials: StageMaterial[]
  stage: StageId
  /** The stage's title. */
  title: string
  /**
   * Both colours become CSS custom properties on the dialog's content, where the viewer inside
   * inherits them.
   */
  accent: string
  softColor: string
}

/** The example files of one stage: a cover, a strip of thumbnails and a viewer. */
export function MaterialGallery({ materials, stage, title, accent, softColor }: MaterialGalleryProps) {
  const [open, setOpen] = useState(false)
  // Shared by the cover and the viewer: the viewer moves it through onIndexChange, so after
  // closing the cover shows the file seen last.
  const [index, setIndex] = useState(0)
  // If the list shrinks below the index, the first file stands in: index 4 with two files gives
  // the first one. The dialog therefore uses materials.indexOf(current) and not index, which
  // yields "1 из 2" and a valid index for the viewer.
  const current = materials[index] ?? materials[0]
  // Reached when the list is empty. It has to stay below the useState calls, because React needs
  // the same hooks in the same order on each render.
  if (!current) return <EmptyGallery stage={stage} />

  // Used by the thumbnails, which must choose a file before opening. The cover just opens the
  // dialog, as it already shows the current file.
  function view(position: number) {
    setIndex(position)
    setOpen(true)
  }

  return (
    <div className="qvr-gallery">
      <button
        type="button"
        className="qvr-gallery-file qvr-gallery-cover"
        aria-label={`Открыть: ${current.title}`}
        onClick={() => setOpen(true)}
      >
        <MaterialPreview key={current.id} material={current} />
        <span className="qvr-gallery-caption">
          {current.title}
          <Maximize2 size={20} aria-hidden />
        </span>
      </button>
      {/* biome-ignore lint/a11y/useSemanticElements: a field set is for the fields of a form */}
      <div className="qvr-gallery-strip" role="group" aria-label={`Материалы: ${title}`}>
        {materials.map((material, position) => (
          <button
            key={material.id}
            type="button"
            className="qvr-gallery-file qvr-gallery-thumbnail"
            aria-label={`Открыть: ${material.title}`}
            onClick={() => view(position)}
          >
            <MaterialPreview material={material} />
            <span>{material.title}</span>
          </button>
        ))}
      </div>
      {open && (
        <GalleryDialog
          title={title}
          position={`${materials.indexOf(current) + 1} из ${materials.length}`}
          style={{ '--qvr-accent': accent, '--qvr-soft': softColor } as CSSProperties}
          onClose={() => setOpen(false)}
        >
          <LoadedViewer materials={materials} index={materials.indexOf(current)} onIndexChange={setIndex} />
        </GalleryDialog>
      )}
    </div>
  )
}

function EmptyGallery({ stage }: { stage: StageId }) {
  return (
    <div className={`qvr-material-empty qvr-material-empty-${stage}`}>
      <span className="qvr-material-empty-tile">
        <StageIcon stage={stage} size={40} stroke={1.2} />
      </span>
      <p>
        Материалы примера
        <br />
        готовятся
      </p>
      <small>{FORMATS[stage] ?? FORMATS.output}</small>
    </div>
  )
}

/**
 * A PDF gets an icon, so the strip appears without reading the document. The image has an empty
 * alt because the surrounding button already names the file.
 */
function MaterialPreview({ material }: { material: StageMaterial }) {
  if (material.kind === 'pdf') return <FileText className="qvr-preview" strokeWidth={1.2} aria-hidden />
  return <Image className="qvr-preview" src={material.src} alt="" width={400} height={300} unoptimized />
}

interface GalleryDialogProps {
  title: string
  position: string
  style: CSSProperties
  onClose: () => void
  children: ReactNode
}

/**
 * The heading and the close button live here, outside LoadedViewer, so the dialog can be closed
 * while the viewer's code is still loading or has failed to load. The close button's accessible
 * name is longer than its visible text.
 */
function GalleryDialog({ title, position, style, onClose, children }: GalleryDialogProps) {
  return (
    <ModalDialog title={title} bare size="full" className="qvr-gallery-dialog" onClose={onClose}>
      <div className="qvr-gallery-view" style={style}>
        <header>
          <div>
            <h2>{title}</h2>
            <p>Материалы одного проекта · {position}</p>
          </div>
          <button
            type="button"
            // biome-ignore lint/a11y/noAutofocus: a dialog begins at its button
            autoFocus
            className="qvr-button"
            aria-label="Закрыть просмотр"
            onClick={onClose}
          >
            Закрыть <span aria-hidden="true">×</span>
          </button>
        </header>
        {children}
      </div>
    </ModalDialog>
  )
}

/** The viewer, whose code is fetched when the first dialog opens. */
function LoadedViewer(props: Parameters<typeof MaterialViewer>[0]) {
  // Undefined means the code is still being fetched. The component is wrapped in an object because
  // a state setter treats a bare function as an updater and would call it instead of storing it.
  const [loaded, setLoaded] = useState<{ Viewer: typeof MaterialViewer } | 'failed'>()

  // Runs once per mount, and the dialog's content is mounted anew at each opening. After a
  // successful load the import resolves to the module already in memory. The import of
  // MaterialViewer at the top is type-only; a normal one would pull the viewer and its PDF code
  // into the gallery's own bundle.
  useEffect(() => {
    import('./material-viewer.tsx').then(
      viewer => setLoaded({ Viewer: viewer.default }),
      () => setLoaded('failed'),
    )
  }, [])

  if (loaded === 'failed') {
    return (
      <p className="qvr-viewer-message" role="alert">
        Не удалось открыть просмотр. Обновите страницу и попробуйте снова.
      </p>
    )
  }
  if (!loaded) {
    return (
      <p className="qvr-viewer-message" role="status">
        Открываем просмотр…
      </p>
    )
  }
  // The props pass through unchanged, and their type is taken from MaterialViewer itself, so a new
  // viewer prop must be supplied by MaterialGallery.
  return <loaded.Viewer {...props} />
}
