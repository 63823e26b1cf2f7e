/*
 * Defines an element whose shadow root holds one styled link to `supportAddress`, with a round
 * icon and a Russian caption.
 */
import { element, PageElement, svgElement } from './elements.ts'
import { supportAddress } from './public-addresses.ts'

const STYLE = `
:host { display: inline-flex; min-width: 0; }
a {
  display: inline-flex;
  align-items: center;
  gap: 7px;
  color: #1b7aa3;
  font: 400 13px/1.35 "Golos Text", Arial, sans-serif;
  text-decoration: none;
  white-space: nowrap;
}
a:hover { text-decoration: underline; }
a:focus-visible { border-radius: 4px; outline: 2px solid #279ed1; outline-offset: 4px; }
svg { flex: none; }
@media (max-width: 650px) { a { white-space: normal; } }
`

/** Link to the maker's channel for news and support. */
export class SupportLink extends PageElement {
  constructor() {
    super()
    // Without a document there is nothing to build with, so the instance stays without a shadow
    // root.
    if (!globalThis.document) return
    // The shadow root confines the bare `a` and `svg` rules of `STYLE` to this link.
    this.attachShadow({ mode: 'open' }).append(
      element('style', {}, STYLE),
      element(
        'a',
        { href: supportAddress, target: '_blank', rel: 'noopener noreferrer' },
        svgElement(
          'svg',
          { width: 20, height: 20, viewBox: '0 0 20 20', 'aria-hidden': 'true' },
          svgElement('circle', { cx: 10, cy: 10, r: 10, fill: 'currentColor' }),
          svgElement('path', { d: 'M4 9.8 15.2 5.4 13.3 15 9.6 12.3 7.7 14.1 7.5 11.2z', fill: '#fff' }),
        ),
        'Новости, вопросы, поддержка',
      ),
    )
  }
}
