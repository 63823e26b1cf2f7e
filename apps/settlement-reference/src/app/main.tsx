import '@marlox/ui/styles.css'
import { ErrorBoundary } from '@marlox/ui'
import { createRoot } from 'react-dom/client'
import { ReferenceApp } from './reference-app.tsx'

createRoot(document.getElementById('root')!).render(
  <ErrorBoundary>
    <ReferenceApp />
  </ErrorBoundary>,
)
