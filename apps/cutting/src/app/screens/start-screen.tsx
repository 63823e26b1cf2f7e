import { Button } from '@marlox/ui'
import { Ruler } from 'lucide-react'
import styles from './start-screen.module.css'

interface StartScreenProps {
  title: string
  /** The label of the button that reloads the page. With it, the text is that of a failure. */
  retry?: string
  children: string
}

/** Stands for the whole page until there is a workspace to show. */
export function StartScreen({ title, retry, children }: StartScreenProps) {
  return (
    <main className={`ui-page ${styles.screen}`}>
      <Ruler size={32} aria-hidden />
      <h1>{title}</h1>
      <p role={retry ? 'alert' : 'status'}>{children}</p>
      {retry && (
        <Button variant="primary" onClick={() => location.reload()}>
          {retry}
        </Button>
      )}
    </main>
  )
}
