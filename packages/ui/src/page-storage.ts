/** The stored text, `null` when there is none, `undefined` when the page's storage cannot be read. */
export function readStored(key: string): string | null | undefined {
  try {
    return localStorage.getItem(key)
  } catch {
    return undefined
  }
}

/** None when the page's storage cannot be read. */
export function storedKeys(): string[] {
  try {
    return Object.keys(localStorage)
  } catch {
    return []
  }
}

/** Stores the text and tells whether that worked. */
export function writeStored(key: string, text: string): boolean {
  try {
    localStorage.setItem(key, text)
    return true
  } catch {
    return false
  }
}

export function removeStored(key: string): void {
  try {
    localStorage.removeItem(key)
  } catch {
    // A storage that cannot be reached gives no text back either.
  }
}

/** The page's storage, for code that knows no page. */
export const pageStorage = { read: readStored, write: writeStored }
