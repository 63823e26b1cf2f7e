import type { Metadata } from 'next'
import { CalculatorFrame } from '../../../components/site/calculator-frame.tsx'

export const metadata: Metadata = {
  title: null,
  description: 'Расчёт теплозащиты, влаги, теплопотерь, толщины и массы слоистых ограждающих конструкций.',
}

export default function HeatLossFramePage() {
  return (
    <CalculatorFrame
      source="/calculators/heat-loss-app/index.html"
      title="Marlox / Теплотехнический калькулятор"
      pageTitle="Теплотехнический калькулятор — Marlox"
    />
  )
}
