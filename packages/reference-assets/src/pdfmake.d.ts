/**
 * Declares only the part of pdfmake used here: fonts, the two access policies, and a document
 * rendered to bytes.
 */
declare module 'pdfmake' {
  interface FontFiles {
    normal: string
    bold: string
  }
  const pdfmake: {
    setFonts(fonts: Record<string, FontFiles>): void
    setUrlAccessPolicy(allows: (address: string) => boolean): void
    setLocalAccessPolicy(allows: (path: string) => boolean): void
    createPdf(definition: object): { getBuffer(): Promise<Uint8Array> }
  }
  export default pdfmake
}
