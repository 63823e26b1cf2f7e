import type { ReferenceManifest, SettlementPlace } from '@marlox/climate-selector'
import { preparedMapPath } from '@marlox/reference-assets/prepared-map'
import { Button, classNames, Select } from '@marlox/ui'
import { useEffect, useId, useRef, useState } from 'react'
import { unbroken } from '../sections/section-texts.ts'
import { MAP_NOT_LOADED } from './load-prepared-map.ts'
import styles from './map-panel.module.css'
import { MapScene } from './map-scene.ts'
import { WHOLE_MAP } from './map-view.ts'

interface MapPanelProps {
  manifest: ReferenceManifest
  place: SettlementPlace
  /** Id of the layer to show. */
  layer: string
  onLayer: (layer: string) => void
  /** Root of the reference's static files. */
  base: string
}

/** A thematic map around the chosen settlement. */
export function MapPanel({ manifest, place, layer: layerId, onLayer, base }: MapPanelProps) {
  const frame = useRef<HTMLDivElement>(null)
  const map = useRef<HTMLCanvasElement>(null)
  const labels = useRef<HTMLCanvasElement>(null)
  const view = useRef(WHOLE_MAP)
  const latestPlace = useRef(place)
  const [scene, setScene] = useState<MapScene>()
  const [error, setError] = useState('')
  const [loading, setLoading] = useState(false)
  const [retries, setRetries] = useState(0)
  const layerField = useId()
  const layer = manifest.layers.find(({ id }) => id === layerId)

  // biome-ignore lint/correctness/useExhaustiveDependencies: each retry starts anew
  useEffect(() => {
    let created: MapScene
    try {
      const elements = { frame: frame.current!, map: map.current!, labels: labels.current! }
      created = new MapScene(elements, view, manifest.capitals, latestPlace.current)
    } catch (failure) {
      setError(String(failure))
      return
    }
    setScene(created)
    return () => {
      setScene(undefined)
      created.dispose()
    }
  }, [manifest, retries])

  useEffect(() => {
    latestPlace.current = place
    scene?.mark(place)
  }, [scene, place])

  useEffect(() => {
    if (!scene) {
      setLoading(false)
      return
    }
    let current = true
    const settle = (failure = '') => {
      if (!current) return
      setLoading(false)
      setError(failure)
    }
    setLoading(Boolean(layer))
    setError('')
    scene.show(layer, layer && base + preparedMapPath(layer.file)).then(
      () => settle(),
      // The browser and a damaged file fail in English.
      ({ message }) => settle(/[а-яё]/i.test(message) ? message : MAP_NOT_LOADED),
    )
    return () => {
      current = false
    }
  }, [scene, layer, base])

  return (
    <section className={classNames('ui-panel', styles.panel)} aria-label="Тематическая карта">
      <div className={styles.controls}>
        <label htmlFor={layerField}>Слой карты</label>
        <Select
          id={layerField}
          label="Слой карты"
          value={layerId}
          options={manifest.layers.map(({ id, title }) => ({ value: id, label: title }))}
          onChange={onLayer}
        />
        <Button aria-label="Увеличить масштаб" onClick={() => scene?.zoomIn()}>
          +
        </Button>
        <Button aria-label="Уменьшить масштаб" onClick={() => scene?.zoomOut()}>
          −
        </Button>
        <Button onClick={() => scene?.showWhole()}>Вся карта</Button>
        <Button disabled={!Number.isFinite(place.latitude)} onClick={() => scene?.showPlace()}>
          К населённому пункту
        </Button>
      </div>
      <div ref={frame} className={styles.frame}>
        {/* A retry needs a canvas whose graphics context was never lost. */}
        <canvas key={retries} ref={map} aria-hidden />
        <canvas
          ref={labels}
          role="img"
          tabIndex={0}
          aria-label={`${layer?.title ?? 'Карта'}. Перемещение с зажатой левой или правой кнопкой мыши, масштаб колесом или кнопками.`}
        />
        {loading && (
          <p role="status" className={styles.notice}>
            Загрузка карты…
          </p>
        )}
        {error && (
          <p role="alert" className={styles.notice}>
            {error} <Button onClick={() => setRetries(retries + 1)}>Повторить</Button>
          </p>
        )}
      </div>
      {layer && (
        <>
          <ul className={styles.legend}>
            {layer.legend.map(({ value, label, color }) => (
              <li key={value}>
                <span style={{ background: color }} />
                {label}
              </li>
            ))}
          </ul>
          <p className={classNames('ui-note', styles.note)}>{unbroken(layer.note)}</p>
        </>
      )}
    </section>
  )
}
