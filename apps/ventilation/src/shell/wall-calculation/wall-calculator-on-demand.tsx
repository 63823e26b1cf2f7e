import { useEffect, useState } from 'react'
import { useScreen, useStudio } from '../studio-context.ts'

/** The calculator carries the climates of the whole norm, so it is fetched when it is first asked for. */
export function WallCalculatorOnDemand() {
  const { closeWallCalculator, notify } = useStudio()
  const open = useScreen(state => state.wallCalculatorOpen)
  const [loaded, setLoaded] = useState<typeof import('./wall-calculator-dialog.tsx')>()

  useEffect(() => {
    if (!open) return
    import('./wall-calculator-dialog.tsx').then(setLoaded, () => {
      closeWallCalculator()
      notify('Не удалось загрузить теплотехнический калькулятор. Попробуйте ещё раз.')
    })
  }, [open, closeWallCalculator, notify])

  return open && loaded ? <loaded.WallCalculatorDialog /> : null
}
