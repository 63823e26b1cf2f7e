import type { ConstructionKind } from '@marlox/thermal-core'

/** The construction in the genitive, for "1 м² …" and the like. */
export function constructionNoun(kind: ConstructionKind): 'стены' | 'конструкции' {
  return kind === 'wall' ? 'стены' : 'конструкции'
}
