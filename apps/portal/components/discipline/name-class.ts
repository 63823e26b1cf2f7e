/** A name of more than seven characters is set in smaller type. */
export function nameClass(name: string): string | undefined {
  return name.length > 7 ? 'qvr-product-name-long' : undefined
}
