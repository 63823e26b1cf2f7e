import { catalogueMaterial, type EnvelopeInput, type EnvelopeLayer } from '@marlox/thermal-core'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import { ventilatedFrame } from './constructions.ts'

export const startingWall = defaultEnvelopeInput()

const materials = ['gypsum-plaster', 'aerated-d500', 'mineral-wool-80', 'cement-plaster', 'brick-solid']

/** The calculator's first wall with so many other layers, each thicker than the one before. */
export function wallOfLayers(count: number): EnvelopeInput {
  const layers = Array.from({ length: count }, (_, index): EnvelopeLayer => {
    const material = catalogueMaterial(materials[index % materials.length]!)!
    return {
      id: `${index}`,
      name: material.name,
      kind: 'solid',
      thicknessMm: 100 + index,
      enabled: true,
      material,
    }
  })
  return { ...startingWall, name: `Слоёв: ${count}`, layers }
}

const longName =
  'НАРУЖНАЯ НЕСУЩАЯ\0\x07 СТЕНА <Ж> & "Щ" ШИРОКОФОРМАТНОГО ЩИТОВОГО ИСПОЛНЕНИЯ ПО ОСИ «Ж», СЕКЦИЯ № 12, ЭТАЖИ С ПЕРВОГО ПО ПЯТЫЙ'

/** Every text is wide and long, every figure large; the names hold signs of markup and control characters. */
export const longWall: EnvelopeInput = {
  ...startingWall,
  name: longName,
  areaM2: 123_456.7,
  climate: {
    ...startingWall.climate,
    locality: 'ПОСЁЛОК ЖЕЛЕЗНОДОРОЖНОЙ СТАНЦИИ ШИШКИНО-МАШИНОСТРОИТЕЛЬНОЕ',
    region: 'Ханты-Мансийский автономный округ — Югра, Нижневартовский муниципальный район',
  },
  layers: startingWall.layers.map((layer, index) => ({
    ...layer,
    name: `${longName}, СЛОЙ ${index + 1}`,
    enabled: index !== 3,
    material: { ...layer.material!, name: longName.toLowerCase(), source: `${longName}. `.repeat(3) },
  })),
}

/** A framed wall without a name and an area, its climate without a place and months. */
export const bareWall: EnvelopeInput = {
  ...ventilatedFrame,
  name: '',
  areaM2: undefined,
  climate: {
    ...startingWall.climate,
    locality: '',
    region: '',
    source: '',
    monthlyMeanTemperatureC: undefined,
  },
}
