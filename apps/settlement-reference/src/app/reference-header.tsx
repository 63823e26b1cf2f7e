import { Button } from '@marlox/ui'
import '@marlox/product-shell'
import { CircleQuestionMark } from 'lucide-react'

export function ReferenceHeader({ onCoverage }: { onCoverage: () => void }) {
  return (
    <header className="topbar marlox-calculator-header reference-header">
      <marlox-product-navigation
        product="settlement-reference"
        product-title="Условия строительства"
        language="ru"
      />
      <div className="topbar-right">
        <Button variant="link" onClick={onCoverage}>
          <CircleQuestionMark size={17} aria-hidden />О данных
        </Button>
      </div>
    </header>
  )
}
