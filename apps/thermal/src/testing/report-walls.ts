import {
  catalogueMaterial,
  type EnvelopeInput,
  type EnvelopeLayer,
  type FrameExecution,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { defaultEnvelopeInput } from '../model/default-input.ts'
import { entryLayers, ventilatedFrame } from './constructions.ts'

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

function retyped(material: ThermalMaterial): ThermalMaterial {
  return {
    ...material,
    conductivityA: 0.0185,
    conductivityB: 0.0215,
    vaporPermeability: 0.065,
    allowableMoistureIncreasePct: 12.5,
    densityKgM3: 1234,
    custom: true,
  }
}

const crossFrame = entryLayers('assembly:cross-frame-wool').find(({ kind }) => kind === 'cross-frame')!
const { cross, ...studs } = crossFrame.execution as FrameExecution

/** As many layers as the first sheet lists, and every value of their materials and of the climate is the user's. */
export const retypedWall: EnvelopeInput = {
  ...startingWall,
  climate: {
    ...startingWall.climate,
    manual: true,
    locality: 'Посёлок',
    coldFiveDayC: -43.5,
    heatingPeriodDays: 210,
    heatingPeriodMeanC: -5.25,
    monthlyMeanTemperatureC: [-12.3, -11.3, -5.3, 1.35, 8.25, 14.15, 16.75, 14.35, 8.15, 1.25, -5.75, -10.55],
    monthlyVaporPressureHpa: [2.35, 2.45, 3.25, 5.15, 7.35, 11.15, 13.45, 12.65, 9.25, 6.15, 4.05, 2.85],
  },
  layers: Array.from({ length: 12 }, (_, index) => ({
    ...crossFrame,
    id: `${index}`,
    material: retyped(crossFrame.material!),
    secondaryMaterial: retyped(crossFrame.secondaryMaterial!),
    execution: {
      ...studs,
      studWidthMm: 47.5,
      studStepMm: 625,
      cross: {
        material: retyped(cross!.material),
        memberWidthMm: 47.5,
        memberDepthMm: 37.5,
        memberStepMm: 625,
      },
    },
  })),
}
