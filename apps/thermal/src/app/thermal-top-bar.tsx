import { ToolTopBar } from '@marlox/product-shell'
import { Button } from '@marlox/ui'
import { BookOpen } from 'lucide-react'

/** The page's header. */
export function ThermalTopBar({ onOpenMethod }: { onOpenMethod: () => void }) {
  return (
    <ToolTopBar product="heat-loss" edition="THERMAL / 01">
      <Button variant="link" onClick={onOpenMethod}>
        <BookOpen size={17} aria-hidden /> Методика расчёта
      </Button>
    </ToolTopBar>
  )
}
