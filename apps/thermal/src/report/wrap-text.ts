/** Breaks a text into lines of at most `width` characters, between words where that is possible. */
export function wrapReportText(text: string, width = 108): string[] {
  return text.split(/\r?\n/).flatMap(line => wrapLine(line, width))
}

function wrapLine(line: string, width: number): string[] {
  const lines: string[] = []
  let pending = ''
  // A no-break space holds a figure and its unit together.
  for (const word of line.split(/[^\S\u00a0]+/).filter(Boolean)) {
    if (pending && pending.length + 1 + word.length > width) {
      lines.push(pending)
      pending = ''
    }
    let rest = word
    while (rest.length > width) {
      const slice = wholeCharacters(rest.slice(0, width))
      lines.push(slice)
      rest = rest.slice(slice.length)
    }
    pending = pending ? `${pending} ${rest}` : rest
  }
  lines.push(pending)
  return lines
}

/** Leaves out the first half of a character whose second half was cut off. */
function wholeCharacters(slice: string): string {
  return slice.replace(/(?<=.)[\uD800-\uDBFF]$/, '')
}
