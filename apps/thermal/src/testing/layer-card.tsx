/*
 * Mounts the layer card alone on a page, with the layer and its index in React state. Each render
 * also puts the layer on `globalThis`, where code outside React can read what the card changed.
 */
import type { EnvelopeLayer } from '@marlox/thermal-core'
import { useState } from 'react'
import { createRoot } from 'react-dom/client'
import { LayerCard } from '../editor/layers/layer-card.tsx'
import '@marlox/ui/styles.css'
import '../editor/layers/layer-dialogs.css'

declare global {
  // It has to be `var`: a global `let` or `const` adds no property to the type of `globalThis`.
  var shownLayer: EnvelopeLayer
}

/** Shows one layer; only older constructions hold layers that the calculator opens this card for. */
function TestPage() {
  const [layer, setLayer] = useState<EnvelopeLayer>({
    id: 'layer',
    name: 'Старый слой',
    kind: 'heterogeneous',
    thicknessMm: 100,
    enabled: true,
  })
  const [index, setIndex] = useState(0)
  globalThis.shownLayer = layer
  return (
    <main className="ui-page" style={{ width: 560, padding: 20 }}>
      <LayerCard
        layer={layer}
        index={index}
        total={2}
        errorMessage="Толщина должна быть больше нуля."
        update={patch => setLayer(previous => ({ ...previous, ...patch }))}
        remove={() => {}}
        duplicate={() => {}}
        move={step => setIndex(index + step)}
      />
    </main>
  )
}

createRoot(document.getElementById('root')!).render(<TestPage />)
