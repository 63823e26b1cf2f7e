import type { DetailedHTMLProps, HTMLAttributes } from 'react'
import './product-header.ts'
import { portalAddress } from '../public-addresses.ts'

interface NavigationAttributes extends HTMLAttributes<HTMLElement> {
  product?: string
  'product-title'?: string
  language?: string
  'portal-url'?: string
}

declare module 'react' {
  namespace JSX {
    interface IntrinsicElements {
      'marlox-product-navigation': DetailedHTMLProps<NavigationAttributes, HTMLElement>
    }
  }
}

export interface ProductNavigationProps {
  product?: string
  /** Shown in place of the name that the catalogue has for the product. */
  productTitle?: string
  language?: string
  portal?: string
}

/** Places the product navigation in the header of a tool. */
export function ProductNavigationWrapper({
  product,
  productTitle,
  language = 'ru',
  portal = portalAddress(),
}: ProductNavigationProps) {
  return (
    <marlox-product-navigation
      product={product}
      product-title={productTitle}
      language={language}
      portal-url={portal}
    />
  )
}
