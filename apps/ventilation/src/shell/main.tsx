/*
 * Mounts the studio under an error boundary in the element with the id root, which the page must
 * already hold.
 */
import '@marlox/ui/styles.css'
import { ErrorBoundary } from '@marlox/ui'
import { createRoot } from 'react-dom/client'
import { VentStudio } from './vent-studio.tsx'

createRoot(document.getElementById('root')!).render(
  <ErrorBoundary>
    <VentStudio />
  </ErrorBoundary>,
)
