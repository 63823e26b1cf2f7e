/*
 * Sets the base path of the settlement reference, its plugins and ES modules for workers.
 */
import { serveDesktopAssets } from '@marlox/ui/desktop-assets'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

export default defineConfig({
  base: '/reference/settlements/',
  plugins: [react(), serveDesktopAssets()],
  worker: { format: 'es' },
})
