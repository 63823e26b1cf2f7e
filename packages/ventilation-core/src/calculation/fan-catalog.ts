import type { FanModel } from './types.ts'

const DEMO = {
  manufacturer: 'DEMO — не для проекта',
  currency: 'RUB',
  source: 'Синтетическая кривая для проверки алгоритма',
  demo: true,
}

/** Three made-up fans, the largest last. */
export const demoFanCatalog: readonly FanModel[] = [
  {
    id: 'demo-fan-315',
    designation: 'DF-315',
    ...DEMO,
    minSpeedRatio: 0.5,
    maxSpeedRatio: 1,
    motorPowerW: 750,
    price: 42800,
    preferredFlowRangeM3s: [0.35, 0.72],
    curves: [
      {
        speedRpm: 1450,
        points: [
          { flowM3s: 0.2, pressurePa: 620, powerW: 390, efficiency: 0.46 },
          { flowM3s: 0.5, pressurePa: 500, powerW: 520, efficiency: 0.66 },
          { flowM3s: 0.8, pressurePa: 270, powerW: 680, efficiency: 0.57 },
        ],
      },
    ],
  },
  {
    id: 'demo-fan-400',
    designation: 'DF-400',
    ...DEMO,
    minSpeedRatio: 0.45,
    maxSpeedRatio: 1,
    motorPowerW: 1500,
    price: 68400,
    preferredFlowRangeM3s: [0.65, 1.35],
    curves: [
      {
        speedRpm: 1450,
        points: [
          { flowM3s: 0.4, pressurePa: 880, powerW: 720, efficiency: 0.49 },
          { flowM3s: 0.9, pressurePa: 690, powerW: 1030, efficiency: 0.72 },
          { flowM3s: 1.45, pressurePa: 280, powerW: 1380, efficiency: 0.55 },
        ],
      },
    ],
  },
  {
    id: 'demo-fan-500',
    designation: 'DF-500',
    ...DEMO,
    minSpeedRatio: 0.4,
    maxSpeedRatio: 1,
    motorPowerW: 3000,
    price: 112000,
    preferredFlowRangeM3s: [1.1, 2.4],
    curves: [
      {
        speedRpm: 1450,
        points: [
          { flowM3s: 0.75, pressurePa: 1120, powerW: 1350, efficiency: 0.5 },
          { flowM3s: 1.65, pressurePa: 860, powerW: 2180, efficiency: 0.75 },
          { flowM3s: 2.6, pressurePa: 320, powerW: 2880, efficiency: 0.58 },
        ],
      },
    ],
  },
]
