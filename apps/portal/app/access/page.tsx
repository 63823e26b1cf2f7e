import type { Metadata } from 'next'
import { DesktopAccessPage } from '../../components/access/desktop-access.tsx'

export const metadata: Metadata = { title: 'Настройка доступа — Marlox' }

export default function Page() {
  return <DesktopAccessPage />
}
