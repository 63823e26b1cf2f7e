/**
 * Styles the shadow tree of the product navigation, where the rules of the page don't reach the
 * inner elements. The menu is hidden by default and shown by two separate rules: a browser that
 * doesn't know :popover-open drops the whole rule containing it, so joining them would break the
 * fallback class. Resetting inset and margin undoes the browser's centring of popovers, so that
 * the left and top set by script take effect. The width of 330px has to agree with MENU_WIDTH in
 * product-navigation.ts; on narrow windows the menu is 310px and still fits the place computed for
 * 330.
 */
export const PRODUCT_NAVIGATION_STYLE = `
:host {
  --ink: #263a43;
  --muted: #5a6a72;
  --line: #cbd5da;
  --accent: #287553;
  display: block;
  flex: 1 1 auto;
  min-width: 0;
  color: var(--ink);
  font: 400 14px/1.35 "Golos Text", Arial, sans-serif;
}
* { box-sizing: border-box; }
.navigation {
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 6px 18px;
}
a { color: inherit; text-decoration: none; }
button { margin: 0; border: 0; color: inherit; background: none; font: inherit; cursor: pointer; }
a:focus-visible, button:focus-visible {
  border-radius: 4px;
  outline: 2px solid var(--accent);
  outline-offset: 4px;
}
.icon { flex: none; }
.brand { display: flex; align-items: center; gap: 10px; font-size: 24px; font-weight: 700; line-height: 1; }
.brand span span { font-weight: 450; }
.symbol {
  display: grid;
  place-items: center;
  width: 37px;
  height: 37px;
  border-radius: 4px;
  color: #fff;
  background: var(--accent);
}
.product {
  display: flex;
  align-items: center;
  gap: 10px;
  min-width: 0;
  padding-left: 18px;
  border-left: 1px solid var(--line);
}
.family { color: var(--muted); font-size: 11px; letter-spacing: 0.06em; white-space: nowrap; }
.divider { color: var(--line); }
.trigger {
  display: flex;
  align-items: center;
  gap: 6px;
  min-width: 0;
  padding: 6px 0;
  text-align: left;
}
.trigger strong { font-size: 16px; font-weight: 500; }
.trigger:hover strong { color: var(--accent); }
.trigger .icon { transition: transform 0.15s; }
.trigger[aria-expanded="true"] .icon { transform: rotate(180deg); }
.support { margin-left: auto; }
.menu {
  position: fixed;
  inset: auto;
  z-index: 10000;
  display: none;
  width: 330px;
  max-width: calc(100vw - 24px);
  max-height: calc(100vh - 24px);
  margin: 0;
  padding: 10px;
  overflow: auto;
  border: 1px solid var(--line);
  border-radius: 4px;
  color: inherit;
  background: #fff;
  box-shadow: 0 8px 28px rgb(38 58 67 / 18%);
}
.menu:popover-open { display: block; }
.menu.fallback-open { display: block; }
.menu h2 { margin: 4px 10px 8px; color: var(--muted); font-size: 12px; font-weight: 500; }
.menu nav { display: grid; gap: 2px; }
.menu nav > * {
  display: flex;
  align-items: center;
  gap: 12px;
  width: 100%;
  padding: 10px;
  border-radius: 4px;
  text-align: left;
}
.menu nav > :last-child { margin-top: 6px; }
.menu nav > :is(:hover, [aria-current="page"]) { color: var(--accent); background: #e9f4ee; }
.menu nav > [aria-current="page"] { font-weight: 500; }
@media (max-width: 1200px) {
  .family, .divider { display: none; }
}
@media (max-width: 650px) {
  .navigation { gap: 6px 12px; }
  .support { flex: 1 0 100%; margin-left: 0; }
  .symbol { width: 30px; height: 30px; }
  .brand { gap: 8px; font-size: 21px; }
  .product { padding-left: 12px; }
  .trigger strong { font-size: 13px; }
  .menu { width: 310px; }
}
@media (prefers-reduced-motion: reduce) {
  .trigger .icon { transition: none; }
}
`
