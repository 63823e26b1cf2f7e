import { defineConfig } from 'vite'

export default defineConfig({
  define: { 'process.env': {} },
  resolve: { alias: { 'next/image': '/image.ts' } },
  // Found late, it would reload the page in the middle of a test.
  optimizeDeps: { include: ['pdfjs-dist'] },
})
