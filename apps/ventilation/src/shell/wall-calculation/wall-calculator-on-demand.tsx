import { useEffect, useState } from 'react'
import { useScreen, useStudio } from '../studio-context.ts'

/** The calculator carries the climates of the whole norm, so it is fetched when it is first asked for. */
export function WallCalculatorOnDemand() {
  const studio = useStudio()
  const open = useScreen(state => state.wallCalculatorOpen)
  const [loaded, setLoaded] = useState<typeof import('./wall-calculator-dialog.tsx')>()

  useEffect(() => {
    if (!open) return
    import('./wall-calculator-dialog.tsx').then(
      module => {
        // Whoever gives up the walls meanwhile has nothing left to calculate.
        if (studio.selectedWalls().length > 0) setLoaded(module)
        else studio.closeWallCalculator()
      },
      () => {
        studio.closeWallCalculator()
        studio.notify('Не удалось загрузить теплотехнический калькулятор. Попробуйте ещё раз.')
      },
    )
  }, [open, studio])

  return open && loaded ? <loaded.WallCalculatorDialog /> : null
}
