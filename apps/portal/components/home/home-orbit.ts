/*
 * Spreads the disciplines evenly over a circle for the home page to draw; the language decides
 * which of them take part and how wide the circle is.
 */
import type { Language } from '@marlox/product-shell/language'
import { DISCIPLINE_ORBIT_ORDER, type Discipline, disciplineById } from '../../content/disciplines.ts'

interface OrbitDirection {
  discipline: Discipline
  x: number
  y: number
}

/** Where the disciplines stand in a drawing of 1000 × 1000, clockwise from the top. */
export function homeOrbit(language: Language): { radius: number; directions: OrbitDirection[] } {
  const ids =
    language === 'ru' ? DISCIPLINE_ORBIT_ORDER : DISCIPLINE_ORBIT_ORDER.filter(id => id !== 'visualization')
  const radius = language === 'ru' ? 360 : 310
  const directions = ids.map((id, position) => {
    // -90 degrees is the top, as y grows downwards. With nine ids and radius 310, position 1
    // stands at -50 degrees, about (699, 263).
    const angle = ((-90 + (position * 360) / ids.length) * Math.PI) / 180
    return {
      discipline: disciplineById(id)!,
      x: 500 + Math.cos(angle) * radius,
      y: 500 + Math.sin(angle) * radius,
    }
  })
  return { radius, directions }
}
