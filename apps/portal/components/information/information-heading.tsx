import { ArrowLeft } from 'lucide-react'
import type { ReactNode } from 'react'
import { SiteLink } from '../site/site-link.tsx'

/** The way back to the platform and the heading of an information page. */
export function InformationHeading({ eyebrow, children }: { eyebrow: string; children: ReactNode }) {
  return (
    <div className="qvr-information-heading">
      <SiteLink className="qvr-text-link" href="/">
        <ArrowLeft size={16} aria-hidden /> К платформе
      </SiteLink>
      <p className="qvr-eyebrow">
        <span className="qvr-dot" />
        {eyebrow}
      </p>
      {children}
    </div>
  )
}
