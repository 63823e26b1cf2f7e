import { serveDesktopAssets } from '@marlox/ui/desktop-assets'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

export default defineConfig({
  base: '/calculators/heat-loss-app/',
  plugins: [react(), serveDesktopAssets()],
  worker: { format: 'es' },
  // The page is read from the user's own disk.
  build: { chunkSizeWarningLimit: 1500 },
})
