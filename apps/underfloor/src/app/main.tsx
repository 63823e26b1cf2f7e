/*
 * Starts the page: creates one temperature store, offers it to a host page through a global object
 * and renders the app with the same store.
 */
import '@marlox/ui/styles.css'
import { ErrorBoundary } from '@marlox/ui'
import { createRoot } from 'react-dom/client'
import { createTemperatureStore, type TemperatureStore } from '../climate/temperature-store.ts'
import { UnderfloorApp } from './underfloor-app.tsx'

declare global {
  /** Lets a host page supply the outdoor temperature. */
  var MarloxUnderfloor: { connectTemperature: TemperatureStore['connect']; disconnectTemperature(): void }
}

const temperatureStore = createTemperatureStore()

// connect is handed over detached from its store, so it must not depend on `this`.
globalThis.MarloxUnderfloor = {
  connectTemperature: temperatureStore.connect,
  // Disconnecting is a connect call without a source.
  disconnectTemperature: () => temperatureStore.connect(),
}

createRoot(document.getElementById('root')!).render(
  <ErrorBoundary>
    <UnderfloorApp temperatureStore={temperatureStore} />
  </ErrorBoundary>,
)
