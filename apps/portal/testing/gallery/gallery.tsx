/*
 * Mounts the material gallery alone on a blank page, with the portal's styles, for tests. The
 * materials come as JSON in the `materials` query parameter; without it the gallery gets an empty
 * list.
 */
import '../../app/styles/index.css'
import { createRoot } from 'react-dom/client'
import { MaterialGallery } from '../../components/gallery/material-gallery.tsx'
import type { StageMaterial } from '../../content/disciplines.ts'

const materials: StageMaterial[] = JSON.parse(new URLSearchParams(location.search).get('materials') ?? '[]')

const root = document.body.appendChild(document.createElement('div'))
createRoot(root).render(
  <div className="qvr-site">
    <MaterialGallery
      materials={materials}
      stage="output"
      title="Рабочая документация"
      accent="#087ca8"
      softColor="#e5f5fc"
    />
  </div>,
)
