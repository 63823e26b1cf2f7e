/*
 * Tells in Russian that an address leads to no page and offers the way home, inside the SiteShell,
 * whose header can be in another language.
 */
import { ArrowLeft } from 'lucide-react'
import { SiteLink } from '../components/site/site-link.tsx'
import { SiteShell } from '../components/site/site-shell.tsx'

export default function NotFoundPage() {
  return (
    <SiteShell>
      <main id="main-content" className="qvr-container qvr-development">
        <p className="qvr-eyebrow">Marlox · 404</p>
        <h1>Страница не найдена</h1>
        <p>Проверьте адрес или выберите направление на главной странице.</p>
        <SiteLink className="qvr-button qvr-button-accent" href="/">
          <ArrowLeft size={18} aria-hidden /> На главную
        </SiteLink>
      </main>
    </SiteShell>
  )
}
