/*
 * Lets React code render the `marlox-product-navigation` element, passing its props on as
 * attributes; without a portal the public address is used.
 */
import type { DetailedHTMLProps, HTMLAttributes } from 'react'
import './product-header.ts'
import { portalAddress } from './public-addresses.ts'

interface NavigationAttributes extends HTMLAttributes<HTMLElement> {
  product?: string
  'product-title'?: string
  language?: string
  'portal-url'?: string
}

/**
 * Without this addition to React's JSX types the custom tag would not type-check.
 */
declare module 'react' {
  namespace JSX {
    interface IntrinsicElements {
      'marlox-product-navigation': DetailedHTMLProps<NavigationAttributes, HTMLElement>
    }
  }
}

interface ProductNavigationProps {
  product?: string
  language?: string
  portal?: string
}

/** Places the product navigation in the header of a tool. */
export function ProductNavigationWrapper({
  product,
  language = 'ru',
  portal = portalAddress(),
}: ProductNavigationProps) {
  return <marlox-product-navigation product={product} language={language} portal-url={portal} />
}
