import type { TFontContainer } from 'pdfmake/interfaces.js'

/** The writer knows these files as its default face. It brings them as data, without the licence that lies here. */
export async function loadRoboto(): Promise<TFontContainer> {
  const { default: vfs } = await import('pdfmake/build/vfs_fonts.js')
  return { vfs, fonts: {} }
}
