import builtIn from './products.json' with { type: 'json' }
import { PUBLIC_HOSTS } from './public-addresses.ts'

/** How the files of a tool are built and where they are served. */
export interface ApplicationBuild {
  /** Folder of the tool's files under the site folder. */
  output: string
  app: string
  /** Address prefix of that folder. */
  mount: string
  typecheck: 'app' | 'root' | null
  assets: string[]
}

interface CatalogueProduct {
  id: string
  /** The tool's page on the portal. */
  path: string
  icon: string
  /** Texts by language code. */
  label: { ru: string } & Partial<Record<string, string>>
  build?: ApplicationBuild
}

interface ProductCatalogue {
  version: 1
  products: CatalogueProduct[]
}

let products: readonly CatalogueProduct[] = (builtIn as ProductCatalogue).products
let loading: Promise<void> | undefined
const listeners = new Set<() => void>()

export function getProducts(): readonly CatalogueProduct[] {
  return products
}

/** Calls a listener whenever the list is replaced, until the returned function is called. */
export function subscribeProducts(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export function labelFor(product: CatalogueProduct, language: string): string {
  const own = Object.hasOwn(product.label, language) ? product.label[language] : undefined
  return own || product.label.ru
}

/** Replaces the list by the current one of the public web site, once a page; elsewhere does nothing. */
export function loadProducts(): Promise<void> {
  if (!PUBLIC_HOSTS.includes(globalThis.location?.hostname)) return Promise.resolve()
  loading ??= fetchCatalogue()
    .then(replaceProducts)
    .catch(() => {})
  return loading
}

async function fetchCatalogue(): Promise<ProductCatalogue> {
  const response = await fetch('/calculator-shell/products.json', {
    cache: 'no-cache',
    signal: AbortSignal.timeout(5_000),
  })
  if (!response.ok) throw new Error('Catalogue unavailable')
  const catalogue: unknown = await response.json()
  if (!validCatalogue(catalogue)) throw new Error('Invalid catalogue')
  return catalogue
}

function replaceProducts(catalogue: ProductCatalogue): void {
  products = catalogue.products
  for (const listener of listeners) listener()
}

export function validCatalogue(value: unknown): value is ProductCatalogue {
  const catalogue = value as ProductCatalogue | null
  if (catalogue?.version !== 1 || !Array.isArray(catalogue.products)) return false
  const ids = new Set(catalogue.products.map(product => product?.id))
  return (
    catalogue.products.length > 0 &&
    ids.size === catalogue.products.length &&
    catalogue.products.every(validProduct)
  )
}

function validProduct(product: CatalogueProduct | null): boolean {
  return (
    isText(product?.id) &&
    /^[a-z0-9-]+$/.test(product.id) &&
    isText(product.path) &&
    /^\/(?!\/)[A-Za-z0-9/_-]+$/.test(product.path) &&
    isText(product.icon) &&
    isText(product.label?.ru) &&
    Object.values(product.label).every(text => isText(text) && text.length < 200)
  )
}

function isText(value: unknown): value is string {
  return typeof value === 'string'
}
