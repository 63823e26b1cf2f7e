import type { Metadata } from 'next'
import { CalculatorFrame } from '../../../components/site/calculator-frame.tsx'

export const metadata: Metadata = {
  title: null,
  description: 'Расчёт раскроя досок, арматуры и других линейных заготовок.',
}

export default function CuttingFramePage() {
  return (
    <CalculatorFrame
      source="/calculators/cutting-app/index.html"
      title="Marlox / Линейный раскрой"
      pageTitle="Калькулятор линейного раскроя — Marlox"
    />
  )
}
