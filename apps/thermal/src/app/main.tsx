/*
 * Mounts the calculator in the page's `root` element within an error boundary. The shared styles
 * are imported first, so that the program's own can override them.
 */
import { ErrorBoundary } from '@marlox/ui'
import { createRoot } from 'react-dom/client'
import { ThermalApp } from './thermal-app.tsx'
import '@marlox/ui/styles.css'
import './thermal.css'
import '../editor/strips.css'
import '../editor/layers/layers.css'
import '../editor/catalogue/catalogue.css'
import '../editor/layers/layer-dialogs.css'
import '../results/results.css'
import '../results/diagram/diagram.css'
import '../results/analysis/analysis.css'

createRoot(document.getElementById('root')!).render(
  <ErrorBoundary>
    <ThermalApp />
  </ErrorBoundary>,
)
