import { serveDesktopAssets } from '@marlox/ui/desktop-assets'
import react from '@vitejs/plugin-react'
import { mergeConfig, type UserConfig } from 'vite'
import { bundledNotices } from './notices.ts'

/** How the page of every tool is built and served; `own` gives its address as `base`, and what else it needs. */
export function pagePreset(own: UserConfig): UserConfig {
  const notices = bundledNotices()
  const shared: UserConfig = {
    plugins: [react(), serveDesktopAssets(), notices],
    worker: { format: 'es', plugins: () => [notices] },
    build: {
      // The page is read from the user's own disk.
      chunkSizeWarningLimit: 4000,
      rolldownOptions: { output: { comments: { legal: true } } },
    },
  }
  return mergeConfig(shared, own)
}
