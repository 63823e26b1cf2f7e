'use client'

import dynamic from 'next/dynamic'

/** The material gallery, whose code reaches the browser only with a page that shows one. */
export const StageGallery = dynamic(async () => (await import('./material-gallery.tsx')).MaterialGallery)
