import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'
import { serveDesktopAssets } from '../fonts/desktop-assets.ts'

export default defineConfig({ plugins: [react(), serveDesktopAssets()] })
