import type { EnvelopeDiagnostic, EnvelopeLayer } from '@marlox/thermal-core'
import { Button, oncePerPress, PanelHeading } from '@marlox/ui'
import { Plus } from 'lucide-react'
import { useRef } from 'react'
import { flushSync } from 'react-dom'
import type { InputProps } from '../wall-calculation.ts'
import { layerCopy, newLayer, withLayerMoved } from './layer-edits.ts'
import styles from './layers.module.css'
import { WallLayerCard } from './wall-layer-card.tsx'

export function LayersPanel({
  input,
  setInput,
  diagnostics,
}: InputProps & { diagnostics: EnvelopeDiagnostic[] }) {
  const lowerButton = useRef<HTMLButtonElement>(null)
  const change = (edit: (layers: EnvelopeLayer[]) => EnvelopeLayer[]) =>
    setInput(previous => ({ ...previous, layers: edit(previous.layers) }))

  function add() {
    const layer = newLayer()
    flushSync(() => change(layers => [...layers, layer]))
    // The end of the list is mostly out of sight from its heading.
    lowerButton.current!.scrollIntoView({ block: 'nearest' })
  }

  return (
    <section className={styles.panel}>
      <PanelHeading title="Состав конструкции" note="Изнутри наружу">
        <Button {...oncePerPress(add)}>
          <Plus size={15} aria-hidden />
          Добавить слой
        </Button>
      </PanelHeading>
      {input.layers.map((layer, index) => (
        <WallLayerCard
          key={layer.id}
          layer={layer}
          index={index}
          total={input.layers.length}
          condition={input.operationCondition}
          errorMessage={
            diagnostics.find(({ level, layerId }) => level === 'error' && layerId === layer.id)?.message
          }
          update={patch => change(layers => layers.with(index, { ...layers[index]!, ...patch }))}
          remove={() => change(layers => layers.toSpliced(index, 1))}
          duplicate={() => change(layers => layers.toSpliced(index + 1, 0, layerCopy(layer)))}
          move={step => change(layers => withLayerMoved(layers, index, step))}
        />
      ))}
      <Button {...oncePerPress(add)} ref={lowerButton}>
        <Plus size={15} aria-hidden />
        Добавить слой снаружи
      </Button>
    </section>
  )
}
