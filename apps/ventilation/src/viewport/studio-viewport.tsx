import { classNames, EmptyState } from '@marlox/ui'
import { useEffect, useRef, useState } from 'react'
import { TextureLoader } from 'three'
import { useStore } from 'zustand'
import { useEditorStore } from '../editor-context.ts'
import type { CommandBus } from '../shell/command-bus.ts'
import { Router } from './input/router.ts'
import { type Graphics, mountViewport } from './mount.ts'
import { OverlayLayer } from './overlays/overlay-layer.tsx'
import { ViewportMenu } from './overlays/viewport-menu.tsx'
import { Stage } from './stage/stage.ts'
import styles from './studio-viewport.module.css'
import { Viewport } from './viewport.ts'

const FAILURES = {
  absent:
    'Для 3D-вида нужен WebGL 2. Включите аппаратное ускорение или обновите драйвер видеокарты. Панели, расчёт и файлы работают.',
  lost: 'Видеокарта перестала отвечать. Если изображение не вернётся, сохраните проект и откройте программу заново.',
}

/** The plan and 3D view of the studio. It fills its parent. */
export function StudioViewport({ commands }: { commands: CommandBus }) {
  const store = useEditorStore()
  const surface = useRef<HTMLDivElement>(null)
  const [mounted, setMounted] = useState<{ router: Router; graphics: Graphics }>()

  useEffect(() => {
    const stage = new Stage((source, onLoad) => new TextureLoader().load(source, onLoad))
    const router = new Router(new Viewport(store, stage))
    return mountViewport(surface.current!, router, commands, graphics => setMounted({ router, graphics }))
  }, [store, commands])

  return (
    <div className={styles.viewport} data-viewport>
      {/* Nothing is drawn or moved blindly. */}
      <div
        ref={surface}
        className={styles.surface}
        role="img"
        aria-label="Модель проекта"
        inert={mounted?.graphics === 'lost'}
      />
      {mounted?.graphics === 'working' && <OverCanvas router={mounted.router} />}
      {mounted && mounted.graphics !== 'working' && (
        <div className={styles.failure} role="alert">
          <EmptyState title="Не удалось показать модель">{FAILURES[mounted.graphics]}</EmptyState>
        </div>
      )}
    </div>
  )
}

function OverCanvas({ router }: { router: Router }) {
  const drawnCursor = useStore(router.overlays, overlays => overlays.systemCursorHidden)
  return (
    <div className={classNames(styles.over, drawnCursor && styles.drawnCursor)}>
      <OverlayLayer overlays={router.overlays} />
      <ViewportMenu menu={router.menu} />
    </div>
  )
}
