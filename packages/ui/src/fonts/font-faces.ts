/** One file of a font for one range of characters. */
interface FontFace {
  family: string
  /** Its file within `node_modules`. */
  file: string
  weight: string
  range: string
}

const RANGES = {
  'cyrillic-ext': 'U+0460-052F, U+1C80-1C8A, U+20B4, U+2DE0-2DFF, U+A640-A69F, U+FE2E-FE2F',
  cyrillic: 'U+0301, U+0400-045F, U+0490-0491, U+04B0-04B1, U+2116',
  symbols2: 'U+2000-2001, U+2004-2008, U+200A, U+23B8-23BD, U+2500-259F',
  vietnamese:
    'U+0102-0103, U+0110-0111, U+0128-0129, U+0168-0169, U+01A0-01A1, U+01AF-01B0, U+0300-0301, U+0303-0304, U+0308-0309, U+0323, U+0329, U+1EA0-1EF9, U+20AB',
  'latin-ext':
    'U+0100-02BA, U+02BD-02C5, U+02C7-02CC, U+02CE-02D7, U+02DD-02FF, U+0304, U+0308, U+0329, U+1D00-1DBF, U+1E00-1E9F, U+1EF2-1EFF, U+2020, U+20A0-20AB, U+20AD-20C4, U+2113, U+2C60-2C7F, U+A720-A7FF',
  latin:
    'U+0000-00FF, U+0131, U+0152-0153, U+02BB-02BC, U+02C6, U+02DA, U+02DC, U+0304, U+0308, U+0329, U+2000-206F, U+20AC, U+2122, U+2191, U+2193, U+2212, U+2215, U+FEFF, U+FFFD',
} as const

type Subset = keyof typeof RANGES

const TOOL: Subset[] = ['cyrillic-ext', 'cyrillic', 'latin-ext', 'latin']
const SITE: Subset[] = ['cyrillic-ext', 'cyrillic', 'vietnamese', 'latin-ext', 'latin']
const SITE_MONO: Subset[] = ['cyrillic-ext', 'cyrillic', 'symbols2', 'vietnamese', 'latin-ext', 'latin']

/**
 * Greek letters, subscripts and mathematical signs, which none of the families has, come under the family's
 * own name from a face of the same build. It stands first, since the browser prefers later faces, and names the
 * same weights as the others, since the browser picks by weight before it looks at the characters.
 */
function signs(family: string, weight: string): FontFace {
  return {
    family,
    file: 'inter-ui/variable/InterVariable.woff2',
    weight,
    range: 'U+0370-03FF, U+1D62-1D6A, U+2070-209C, U+2190-21FF, U+2200-22FF',
  }
}

function variable(family: string, name: string, weight: string, subsets: Subset[]): FontFace[] {
  return [
    signs(family, weight),
    ...subsets.map(subset => ({
      family,
      file: `@fontsource-variable/${name}/files/${name}-${subset}-wght-normal.woff2`,
      weight,
      range: RANGES[subset],
    })),
  ]
}

export const FONT_FACES: FontFace[] = [
  ...variable('Golos Text', 'golos-text', '400 900', TOOL),
  ...['400', '500'].flatMap(weight => [
    signs('IBM Plex Mono', weight),
    ...TOOL.map(subset => ({
      family: 'IBM Plex Mono',
      file: `@fontsource/ibm-plex-mono/files/ibm-plex-mono-${subset}-${weight}-normal.woff2`,
      weight,
      range: RANGES[subset],
    })),
  ]),
  ...variable('Geist', 'geist', '100 900', SITE),
  ...variable('Geist Mono', 'geist-mono', '100 900', SITE_MONO),
]

/** Arial in the measures of the Geist faces: the page keeps its layout when a font file arrives late. */
export const FALLBACK_FACES = `@font-face {
  font-family: 'Geist Fallback';
  src: local('Arial');
  ascent-override: 95.94%;
  descent-override: 28.16%;
  line-gap-override: 0%;
  size-adjust: 104.76%;
}
@font-face {
  font-family: 'Geist Mono Fallback';
  src: local('Arial');
  ascent-override: 74.67%;
  descent-override: 21.92%;
  line-gap-override: 0%;
  size-adjust: 134.59%;
}
`
