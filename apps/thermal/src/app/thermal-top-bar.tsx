import { ProductNavigationWrapper } from '@marlox/product-shell'
import { Button } from '@marlox/ui'
import { BookOpen } from 'lucide-react'

/** The page's header. */
export function ThermalTopBar({ onOpenMethod }: { onOpenMethod: () => void }) {
  return (
    <header className="marlox-calculator-header">
      <ProductNavigationWrapper product="heat-loss" />
      <div className="topbar-right thermal-top-right">
        <span className="edition">THERMAL / 01</span>
        <Button variant="link" onClick={onOpenMethod}>
          <BookOpen size={17} aria-hidden /> Методика расчёта
        </Button>
      </div>
    </header>
  )
}
