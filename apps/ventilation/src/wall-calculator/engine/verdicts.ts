import {
  type EnvelopeResult,
  type MoistureAssessment,
  type ResistanceTone,
  resistanceTone,
} from '@marlox/thermal-core'
import { TOLERANCE_KG_M2 } from './annual-moisture.ts'

/** What the page and the report say of a result, in the same words. */
export interface Verdict {
  title: string
  tone: ResistanceTone
  note?: string
}

/** Whether the construction keeps both the base and the sanitary requirement. */
export function resistanceVerdict(result: EnvelopeResult): Verdict {
  const { thermalResistance = 0, requiredResistance } = result
  const { base, sanitary } = requiredResistance
  const tone = resistanceTone(thermalResistance, sanitary, base)
  return {
    title: thermalResistance >= Math.max(base, sanitary) ? 'Соответствует' : 'Ниже требования',
    // This is the one verdict always in view: it is not green over a wall that gets wet, or may.
    tone: tone === 'pass' && !isKnownDry(result) ? 'muted' : tone,
  }
}

function isKnownDry(result: EnvelopeResult): boolean {
  return [condensationVerdict, annualVerdict].every(verdict => verdict(result).tone === 'pass')
}

export function hasMoistureRisk({ condensationRisk, annualMoistureAssessment }: EnvelopeResult): boolean {
  return condensationRisk || annualMoistureAssessment === 'risk'
}

const STEADY_NOTE = 'Стационарная проверка границ слоёв для заданных температур и влажности.'

/** In the design air. */
export function condensationVerdict({ condensationRisk, layers }: EnvelopeResult): Verdict {
  if (condensationRisk) return { title: 'Есть риск конденсации', tone: 'risk', note: STEADY_NOTE }
  const compared = layers.some(
    layer =>
      Number.isFinite(layer.vaporPressureOutsidePa) && Number.isFinite(layer.saturationPressureOutsidePa),
  )
  return compared
    ? { title: 'Конденсация не обнаружена', tone: 'pass', note: STEADY_NOTE }
    : // Without the pressures no risk is found either, and that is no pass.
      { title: 'Конденсация не проверена', tone: 'muted', note: 'Задайте паропроницаемость всех слоёв.' }
}

const CAPACITY_NOTES: Readonly<Record<MoistureAssessment, string>> = {
  'insufficient-data':
    'Баланс высыхания рассчитан, но проверка допустимого прироста влажности требует Δw материала у расчётной границы.',
  risk: 'Максимальное увлажнение превышает предел таблицы 11 СП 50.13330.2024.',
  passes:
    'Максимальное увлажнение не превышает предел таблицы 11 СП 50.13330.2024. Сечения внутри слоёв не проверялись.',
}

/** Moisture need not part between the layers as their limits do. */
const SHARED_LIMIT_NOTE =
  'Предел таблицы 11 СП 50.13330.2024 не превышен для двух соседних слоёв вместе, но один из них может увлажниться сильнее допустимого. Сечения внутри слоёв не проверялись.'

/** Of the monthly balance; the note is on what the materials may take up. */
export function annualVerdict(result: EnvelopeResult): Verdict {
  const { annualMoistureAssessment: annual, moistureCapacityAssessment: capacity } = result
  if (annual === 'insufficient-data')
    return {
      title: 'Годовую проверку нельзя выполнить',
      tone: 'muted',
      note: 'Нужны граница между слоями, их паропроницаемость, 12 среднемесячных температур и значений парциального давления.',
    }
  const note = CAPACITY_NOTES[capacity]
  if (annual === 'risk') return { title: 'Годовая проверка не пройдена', tone: 'risk', note }
  // Passed only when both halves of the check were made, and nothing condenses that one layer might get alone.
  if (capacity !== 'passes')
    return { title: 'Годовая проверка неполная: предел Δw не проверен', tone: 'muted', note }
  if (result.maxAccumulatedMoistureKgM2! > TOLERANCE_KG_M2)
    return {
      title: 'Годовая проверка неполная: предел каждого слоя не проверен',
      tone: 'muted',
      note: SHARED_LIMIT_NOTE,
    }
  return { title: 'Годовая проверка пройдена', tone: 'pass', note }
}
