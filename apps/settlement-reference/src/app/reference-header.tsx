import { ToolTopBar } from '@marlox/product-shell'
import { Button } from '@marlox/ui'
import { CircleQuestionMark } from 'lucide-react'

export function ReferenceHeader({ onCoverage }: { onCoverage: () => void }) {
  return (
    <ToolTopBar product="settlement-reference" productTitle="Условия строительства">
      <Button variant="link" onClick={onCoverage}>
        <CircleQuestionMark size={17} aria-hidden />О данных
      </Button>
    </ToolTopBar>
  )
}
