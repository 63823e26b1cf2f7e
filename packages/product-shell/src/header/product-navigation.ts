/*
 * Draws the navigation at the left of a tool's header and keeps it in step with its attributes,
 * the product list and the chosen language. Any such change leads to #render, which closes the
 * menu, builds all elements anew and stores the new button and menu for #open and #close. Event
 * handlers read those two fields when they run, not when they are created, because the menu is
 * built before its button. Listeners on the document, the window and the catalogue last from
 * connection to disconnection.
 */
import { getProducts, labelFor, loadProducts, subscribeProducts } from '../catalogue.ts'
import { element, PageElement } from '../elements.ts'
import { isSupportedLanguage, LANGUAGE_CHANGE_EVENT, storedLanguage } from '../language.ts'
import { portalLink } from '../portal-link.ts'
import { headerIcon } from './header-icons.ts'
import { injectHeaderStyle } from './header-style.ts'
import { type HeaderTexts, headerTextsFor } from './header-texts.ts'
import { PRODUCT_NAVIGATION_STYLE } from './product-navigation-style.ts'

/**
 * Repeats the width in the style sheet, since a hidden menu has no size to measure when #open
 * places it.
 */
const MENU_WIDTH = 330
const MENU_MARGIN = 12

/** The left part of a tool's header: the brand, the menu of all tools and the support link. */
export class ProductNavigation extends PageElement {
  static readonly observedAttributes = ['product', 'product-title', 'language', 'portal-url']

  #unsubscribe?: () => void
  #trigger?: HTMLButtonElement
  #menu?: HTMLElement
  /**
   * Attributes in the markup are reported before the element is connected; this holds rendering
   * back until then.
   */
  #connected = false

  constructor() {
    super()
    // Without a document the base is an empty class that has no attachShadow.
    if (globalThis.document) this.attachShadow({ mode: 'open' })
  }

  /**
   * Subscribes before loading, so that a new list can't be missed, and draws at once with the list
   * at hand instead of waiting for the network.
   */
  connectedCallback(): void {
    this.#connected = true
    injectHeaderStyle()
    this.closest('header')?.classList.add('marlox-calculator-header')
    this.#unsubscribe = subscribeProducts(() => this.#render())
    void loadProducts()
    document.addEventListener('click', this.#outside)
    window.addEventListener('resize', this.#closeOnResize)
    window.addEventListener(LANGUAGE_CHANGE_EVENT, this.#followLanguage)
    this.#render()
  }

  /**
   * An element that is moved is disconnected and connected again. Each connection subscribes a new
   * function, so a subscription not ended here would go on rendering beside the next one.
   */
  disconnectedCallback(): void {
    this.#connected = false
    this.#unsubscribe?.()
    document.removeEventListener('click', this.#outside)
    window.removeEventListener('resize', this.#closeOnResize)
    window.removeEventListener(LANGUAGE_CHANGE_EVENT, this.#followLanguage)
  }

  attributeChangedCallback(): void {
    if (this.#connected) this.#render()
  }

  /**
   * An arrow function in a field keeps its identity, which removeEventListener needs, and its
   * this. The composed path includes this element for clicks within its shadow tree, so the click
   * that opens the menu doesn't close it here.
   */
  readonly #outside = (event: Event): void => {
    if (!event.composedPath().includes(this)) this.#close()
  }

  /**
   * The menu's place is computed only on opening and would no longer match the button.
   */
  readonly #closeOnResize = (): void => this.#close()

  readonly #followLanguage = (): void => this.#render()

  #close(): void {
    if (!this.#menu) return
    if (isShownPopover(this.#menu)) this.#menu.hidePopover()
    this.#menu.classList.remove('fallback-open')
    this.#trigger?.setAttribute('aria-expanded', 'false')
  }

  #open(): void {
    const trigger = this.#trigger
    const menu = this.#menu
    if (!trigger || !menu) return
    const { left, bottom } = trigger.getBoundingClientRect()
    const rightmost = window.innerWidth - MENU_WIDTH - MENU_MARGIN
    // The left margin is applied last and wins in a narrow window: at a width of 320 the rightmost
    // place is 320 - 330 - 12 = -22, and the menu starts at 12.
    menu.style.left = `${Math.max(MENU_MARGIN, Math.min(rightmost, left))}px`
    menu.style.top = `${bottom + MENU_MARGIN}px`
    menu.style.maxHeight = `${Math.max(100, window.innerHeight - bottom - 2 * MENU_MARGIN)}px`
    // Browsers without popovers show the menu through a class.
    if (!menu.showPopover) menu.classList.add('fallback-open')
    else if (!isShownPopover(menu)) menu.showPopover()
    trigger.setAttribute('aria-expanded', 'true')
  }

  #render(): void {
    this.#close()
    const language = this.getAttribute('language') || 'ru'
    const texts = headerTextsFor(language)
    const link = (path: string) =>
      portalLink(path, linkLanguage(language), this.getAttribute('portal-url') ?? undefined)
    const menu = this.#menuBox(texts, this.#menuEntries(texts, language, link))
    const trigger = this.#menuButton(texts, language)
    const row = element(
      'div',
      { class: 'navigation' },
      element(
        'a',
        { class: 'brand', href: link('/'), target: '_top', 'aria-label': texts.home },
        element('span', { class: 'symbol' }, headerIcon('brand', 24)),
        element('span', {}, 'Mar', element('span', {}, 'lox')),
      ),
      element(
        'div',
        { class: 'product' },
        element('span', { class: 'family' }, texts.family),
        element('span', { class: 'divider', 'aria-hidden': 'true' }, '/'),
        trigger,
      ),
      supportLink(),
    )
    this.shadowRoot?.replaceChildren(element('style', {}, PRODUCT_NAVIGATION_STYLE), row, menu)
    this.#trigger = trigger
    this.#menu = menu
  }

  #menuButton(texts: HeaderTexts, language: string): HTMLButtonElement {
    const current = getProducts().find(({ id }) => id === this.getAttribute('product'))
    // The element's own title comes first, then the catalogue's name for the product, then the
    // general heading of the menu.
    const title =
      this.getAttribute('product-title') || (current && labelFor(current, language)) || texts.title
    const button = element(
      'button',
      {
        class: 'trigger',
        type: 'button',
        'aria-label': `${texts.choose}: ${title}`,
        'aria-expanded': 'false',
        'aria-controls': 'product-menu',
      },
      element('strong', {}, title),
      headerIcon('arrow', 15),
    )
    // Goes by aria-expanded, which #open and #close set at once, while the popover's toggle event
    // comes later.
    button.addEventListener('click', () => {
      if (button.getAttribute('aria-expanded') === 'true') this.#close()
      else this.#open()
    })
    button.addEventListener('keydown', event => {
      if (event.key === 'Escape') this.#close()
      if (event.key !== 'ArrowDown') return
      event.preventDefault()
      // Opened first, because a hidden entry can't take the focus.
      this.#open()
      this.#menu?.querySelector<HTMLElement>('nav > *')?.focus()
    })
    return button
  }

  #menuEntries(texts: HeaderTexts, language: string, link: (path: string) => string): HTMLElement[] {
    const products = getProducts()
    const current = this.getAttribute('product')
    const title = this.getAttribute('product-title')
    // The entry of the current tool leads nowhere and only closes the menu; as a button it can
    // still be reached by the arrow keys.
    const currentPage = (icon: string, text: string) => {
      const entry = element('button', { type: 'button', 'aria-current': 'page' }, headerIcon(icon), text)
      entry.addEventListener('click', () => this.#close())
      return entry
    }
    const page = (icon: string, text: string, path: string) =>
      element('a', { href: link(path), target: '_top' }, headerIcon(icon), text)
    // Without a title there would be nothing to show, so a product missing from the list gets an
    // entry only when both attributes are set.
    const isUnlisted = current && title && !products.some(({ id }) => id === current)
    return [
      ...(isUnlisted ? [currentPage('mountains', title)] : []),
      ...products.map(product => {
        const text = labelFor(product, language)
        return product.id === current
          ? currentPage(product.icon, text)
          : page(product.icon, text, product.path)
      }),
      page('home', texts.home, '/'),
    ]
  }

  #menuBox(texts: HeaderTexts, entries: HTMLElement[]): HTMLElement {
    const menu = element(
      'div',
      { id: 'product-menu', class: 'menu', popover: 'auto' },
      element('h2', {}, texts.title),
      element('nav', { 'aria-label': texts.title }, ...entries),
    )
    // Covers the closings that the browser does by itself, such as a click outside an open
    // popover.
    menu.addEventListener('toggle', event => {
      this.#trigger?.setAttribute('aria-expanded', String(event.newState === 'open'))
    })
    menu.addEventListener('keydown', event => {
      const at = entries.indexOf(event.target as HTMLElement)
      // Both directions wrap: with five entries, down from index 4 gives 5 % 5 = 0, and up from 0
      // gives -1, which at() reads as the last. If the event comes from no entry, the index is -1:
      // down goes to the first, up to the last. Other keys find nothing and keep their usual
      // effect.
      const next = {
        ArrowDown: entries[(at + 1) % entries.length],
        ArrowUp: entries.at(Math.max(at, 0) - 1),
        Home: entries[0],
        End: entries.at(-1),
        Escape: this.#trigger,
      }[event.key]
      if (!next) return
      event.preventDefault()
      if (event.key === 'Escape') this.#close()
      next.focus()
    })
    return menu
  }
}

/** The portal stores the language of a link, and a tool may be Russian only because it speaks nothing else. */
function linkLanguage(pageLanguage: string): string {
  // With "de" stored, a Russian page links in German, but a French page keeps French.
  const chosen = storedLanguage()
  return pageLanguage === 'ru' && isSupportedLanguage(chosen) ? chosen : pageLanguage
}

function supportLink(): HTMLElement {
  // Created by tag name alone; it gets its behaviour from the registration in product-header.ts.
  const link = document.createElement('marlox-support-link')
  link.className = 'support'
  return link
}

function isShownPopover(menu: HTMLElement): boolean {
  // The method is checked first, as matches() throws on a selector that the browser doesn't know.
  return typeof menu.showPopover === 'function' && menu.matches(':popover-open')
}
