declare module 'pdfmake' {
  interface FontContainer {
    fonts: Record<string, { normal: string; bold: string }>
    /** Font files in base64, by name. */
    vfs: Record<string, string>
  }
  const pdfmake: {
    addFontContainer(container: FontContainer): void
    createPdf(definition: object): { getBlob(): Promise<Blob> }
  }
  export default pdfmake
}
