import { Button } from '@marlox/ui'
import { BookOpen } from 'lucide-react'
import { useState } from 'react'
import type { SectionCalculation } from '../calculation/use-section-calculation.ts'
import { GridChapter } from './grid-chapter.tsx'
import { HydraulicsChapter } from './hydraulics-chapter.tsx'
import { BoundariesChapter, DomainChapter, LimitsChapter } from './model-chapters.tsx'
import { ProseDialog } from './prose-dialog.tsx'
import { SelectionChapter } from './selection-chapter.tsx'
import { ResultsChapter, SolutionChapter } from './solution-chapters.tsx'

/** The header's button and the statement of method that it opens. */
export function MethodDialog(calculation: SectionCalculation) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Button variant="link" onClick={() => setOpen(true)}>
        <BookOpen size={17} aria-hidden /> Методика расчёта
      </Button>
      {isOpen && (
        <ProseDialog
          title="Методика расчёта"
          description="Калькулятор численно находит температурное поле поперечного разреза пола: от нагретых труб через стяжку и остальные слои до воздуха сверху и снизу. Для каждой малой ячейки разреза составляется тепловой баланс, и вся система уравнений решается совместно."
          closeLabel="Закрыть методику расчёта"
          onClose={() => setOpen(false)}
        >
          <DomainChapter />
          <GridChapter {...calculation} />
          <BoundariesChapter />
          <SolutionChapter />
          <ResultsChapter />
          <SelectionChapter />
          <LimitsChapter />
          <HydraulicsChapter />
        </ProseDialog>
      )}
    </>
  )
}
