import { svgElement } from '../elements.ts'

/** Outlines on a grid of 24 by 24. */
export const headerIcons: Record<string, string> = {
  brand: 'M12 3 21 8l-9 5-9-5zM3 12.2l9 5 9-5M3 16.4l9 5 9-5',
  thermal: 'M14 14.5V5a2 2 0 0 0-4 0v9.5a4 4 0 1 0 4 0zM12 9v9M17 5h3M17 9h3',
  floor: 'M3 21V3h18v18H7V7h10v10h-6v-6h2',
  cutting: 'M2 8h20v8H2zM6 8v4M10 8v2.5M14 8v4M18 8v2.5',
  mountains: 'M2 19 9 7l4 7 3-5 6 10zM7.2 10l1.8 1.6 1.6-1.6',
  home: 'M3 11l9-7 9 7M5.5 9.5V20h13V9.5M10 20v-6h4v6',
  arrow: 'm6 9 6 6 6-6',
}

/** An icon as an outline in the colour of its text; a name that is not known gives an empty place. */
export function headerIcon(name: string, size = 20): SVGSVGElement {
  const outline = Object.hasOwn(headerIcons, name) ? headerIcons[name]! : ''
  return svgElement(
    'svg',
    {
      class: 'icon',
      width: size,
      height: size,
      viewBox: '0 0 24 24',
      fill: 'none',
      stroke: 'currentColor',
      'stroke-width': 1.6,
      'stroke-linecap': 'round',
      'stroke-linejoin': 'round',
      'aria-hidden': 'true',
    },
    svgElement('path', { d: outline }),
  )
}
