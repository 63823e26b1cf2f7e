import { isDesktopPage } from './desktop-page.ts'

declare global {
  /** The program tells every page how the saving of a file has ended; a browser keeps that to itself. */
  var marloxFileEnd: ((isSaved: boolean) => void) | undefined
}

/** Whether the file whose saving begins now gets written: the user may decline, and a disk may be full. */
export function nextFileIsSaved(): Promise<boolean> {
  if (!isDesktopPage()) return Promise.resolve(true)
  return new Promise(resolve => {
    globalThis.marloxFileEnd = resolve
  })
}
