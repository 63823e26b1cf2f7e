/** Whether a page of another origin made the browser send this. What is no browser sends neither header. */
export function isCrossSite({ headers, url }: Request): boolean {
  const origin = headers.get('origin')
  return (origin !== null && origin !== new URL(url).origin) || headers.get('sec-fetch-site') === 'cross-site'
}
