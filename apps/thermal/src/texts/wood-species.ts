/**
 * Holds the Russian wood names; WoodSpecies follows from their keys.
 */
export const woodSpeciesLabels = { pine: 'Сосна', birch: 'Берёза', oak: 'Дуб' } as const

export type WoodSpecies = keyof typeof woodSpeciesLabels
