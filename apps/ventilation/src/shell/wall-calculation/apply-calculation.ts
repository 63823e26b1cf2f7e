import type { ActionResult, EditorStore } from '@marlox/ventilation-core'
import type { WallCalculation } from '../../wall-calculator/wall-calculation.ts'

/** Writes the calculation into the selected walls as one step of the history. */
export function applyCalculation(
  editor: Pick<EditorStore, 'updateSelectedWalls'>,
  calculation: WallCalculation,
  changeThickness: boolean,
): ActionResult {
  const { thermalResistance, massPerAreaKgM2, actualThicknessMm } = calculation.result
  if (thermalResistance === undefined || massPerAreaKgM2 === undefined)
    return { ok: false, message: 'Для применения нужны рассчитанные сопротивление и масса' }
  const outcome = editor.updateSelectedWalls({
    thermalResistance,
    massPerAreaKgM2,
    actualThicknessMm,
    ...(changeThickness && { thicknessMm: Math.max(1, Math.round(actualThicknessMm)) }),
    envelopeCalculation: { ...calculation, overriddenFields: [] },
    source: 'calculation',
  })
  return outcome.ok ? outcome : { ok: false, message: `Расчёт не применён. ${outcome.message}` }
}
