/**
 * Adds one style sheet to the document head for headers that carry the class
 * marlox-calculator-header. The rules are plain text, marked as important once, when the module
 * loads. The id on the style element tells later calls, even from a second copy of this module,
 * that the sheet is already there.
 */
const HEADER_STYLE_ID = 'marlox-calculator-header-style'

/** Every rule is important, to win over the header rules that a page brings along. */
const headerStyle = important(`
header.marlox-calculator-header {
  display: flex;
  flex-flow: row wrap;
  align-items: center;
  justify-content: flex-start;
  gap: 8px 20px;
  box-sizing: border-box;
  width: 100%;
  max-width: 100vw;
  height: auto;
  min-height: 76px;
  margin: 0;
  padding: 10px 24px;
  background: #fff;
  border: 0;
  border-bottom: 1px solid #cbd5da;
}
header.marlox-calculator-header > .marlox-legacy-navigation {
  display: none;
}
header.marlox-calculator-header > .topbar-right {
  margin-left: auto;
}
header.marlox-calculator-header .edition {
  color: #5a6a72;
  font-size: 12px;
}
@media (max-width: 1200px) {
  header.marlox-calculator-header {
    gap: 6px 12px;
    padding: 8px 14px;
  }
}
@media (max-width: 650px) {
  header.marlox-calculator-header > .topbar-right {
    display: flex;
    flex: 1 0 100%;
    justify-content: flex-end;
  }
  header.marlox-calculator-header .edition {
    display: none;
  }
}
`)

/** Gives the page's tool headers their common look, once a page. */
export function injectHeaderStyle(): void {
  if (document.getElementById(HEADER_STYLE_ID)) return
  const style = document.createElement('style')
  style.id = HEADER_STYLE_ID
  style.textContent = headerStyle
  document.head.append(style)
}

/**
 * Turns "margin: 0;" into "margin: 0 !important;". Only a semicolon right before a line break is
 * found, so each declaration has to end its own line.
 */
function important(rules: string): string {
  return rules.replaceAll(';\n', ' !important;\n')
}
