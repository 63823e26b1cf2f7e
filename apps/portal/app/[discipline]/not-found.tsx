import type { Metadata } from 'next'

export { default } from '../not-found.tsx'

export const metadata: Metadata = { title: 'Страница не найдена — Marlox' }
