const KEEP_MS = 60_000

/** Saves the file under the given name through the browser's download. */
export function downloadFile(file: Blob, name: string): void {
  const address = URL.createObjectURL(file)
  const link = document.createElement('a')
  link.href = address
  link.download = name
  document.body.append(link)
  link.click()
  link.remove()
  // The browser reads the address after the click; large files take their time.
  setTimeout(() => URL.revokeObjectURL(address), KEEP_MS)
}
