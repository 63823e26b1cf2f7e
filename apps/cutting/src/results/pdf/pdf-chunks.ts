import { loadOnce } from '../../controls/load-once.ts'

export const loadPdfClient = loadOnce(() => import('./pdf-client.ts'))

export const loadPreviewModule = loadOnce(() => import('./pdf-pages-preview.tsx'))
