import { ProductNavigationWrapper } from '@marlox/product-shell'
import { BookOpen } from 'lucide-react'

/** The page's header. */
export function ThermalTopBar({ onOpenMethod }: { onOpenMethod: () => void }) {
  return (
    <header className="marlox-calculator-header">
      <ProductNavigationWrapper product="heat-loss" />
      <div className="topbar-right thermal-top-right">
        <span className="edition">THERMAL / 01</span>
        <button type="button" className="ui-link-button" onClick={onOpenMethod}>
          <BookOpen size={17} aria-hidden /> Методика расчёта
        </button>
      </div>
    </header>
  )
}
