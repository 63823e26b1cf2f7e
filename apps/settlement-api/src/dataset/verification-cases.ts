/** Places and queries that the verification tools try on a real dataset. */

/** Алеканово and Гжель have no climate, Москва and Сочи have one. */
export const codes = [162_525, 1_001_850, 1_001_802, 1_001_425]

/** Both orders of the words find the same places, this one among them. */
export const REORDERED_QUERIES = ['Московская Гжель', 'Гжель Московская'] as const
export const REORDERED_CODE = 1_001_850

export const TIMED_QUERIES = ['мо', 'Гжель', 'Московская Гжель', 'Алеканово']

export const COMPARED_QUERIES = [
  'мо',
  'Гжель',
  'Московская Гжель',
  'Гжель Московская',
  'Алеканово',
  'Москва',
  'Санкт-Петербург',
  'Казань',
  'Тула',
  'Улан-Удэ',
  'ё',
  'Орёл',
  'Верхняя Пышма',
  'Новосибирск',
  'Ростов',
  'Нижний Новгород',
  'Якутск',
  'Калининград',
  'Краснодар',
  'Ялта',
  'Ленинградская область',
]
