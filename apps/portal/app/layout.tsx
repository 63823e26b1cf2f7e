/*
 * Wraps the pages in the document's html and body, loads the shared styles and fonts, and puts
 * LanguagePreference ahead of the page's content.
 */
import './styles/index.css'
import type { Metadata } from 'next'
import type { ReactNode } from 'react'
import { LanguagePreference } from '../components/site/language-preference.tsx'

/**
 * Has Next draw the pages at each request instead of once at build time.
 */
export const dynamic = 'force-dynamic'

/**
 * Applies where a page exports no title or description; the home page sets both to null to be rid
 * of them.
 */
export const metadata: Metadata = {
  title: 'Marlox — платформа полного цикла проектирования',
  description: 'Полный цикл проектирования: от идеи до рабочей документации.',
  icons: { icon: { url: '/favicon.svg', type: 'image/svg+xml' } },
}

/** The suite's fonts, served beside the pages. */
const FONTS = '/desktop-assets/fonts/'

export default function RootLayout({ children }: { children: ReactNode }) {
  // The preload needs crossOrigin even on the same origin: browsers fetch fonts in that mode and
  // would otherwise load the file a second time.
  return (
    <html lang="ru">
      <head>
        {['geist', 'geist-mono'].map(font => (
          <link
            key={font}
            rel="preload"
            as="font"
            type="font/woff2"
            href={`${FONTS}${font}-latin-wght-normal.woff2`}
            crossOrigin="anonymous"
          />
        ))}
        <link rel="stylesheet" href={`${FONTS}fonts.css`} precedence="fonts" />
      </head>
      <body className="qvr-geist-sans qvr-geist-mono">
        <LanguagePreference />
        {children}
      </body>
    </html>
  )
}
