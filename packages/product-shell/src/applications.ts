import { type ApplicationBuild, getProducts } from './catalogue.ts'

/** Content of the site's `applications.json`: what the local data service serves, and where. */
export function applications(): ({ id: string } & ApplicationBuild)[] {
  return getProducts().map(({ id, build }) => ({ id, ...build! }))
}
