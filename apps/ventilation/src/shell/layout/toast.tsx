import { IconButton } from '@marlox/ui'
import { Info, X } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useScreen, useStudio } from '../studio-context.ts'
import styles from './toast.module.css'

const SHOWN_MS = 2600

export function Toast() {
  const { screen } = useStudio()
  const toast = useScreen(state => state.toast)
  const box = useRef<HTMLDivElement>(null)

  useEffect(() => {
    const element = box.current
    if (!toast || !element) return
    // The top layer is ordered by arrival: shown anew, the toast lies over an open dialog too.
    element.showPopover()
    const timer = setTimeout(() => screen.setState({ toast: undefined }), SHOWN_MS)
    return () => {
      clearTimeout(timer)
      if (element.isConnected) element.togglePopover(false)
    }
  }, [toast, screen])

  return (
    <div ref={box} popover="manual" className={styles.toast}>
      {toast && (
        <div role="alert" className="ui-notice">
          <Info size={16} aria-hidden />
          <span>{toast.text}</span>
          <IconButton label="Закрыть" onClick={() => screen.setState({ toast: undefined })}>
            <X size={16} aria-hidden />
          </IconButton>
        </div>
      )}
    </div>
  )
}
