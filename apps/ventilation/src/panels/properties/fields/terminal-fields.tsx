/*
 * Edits the airflow, diffuser and resistance coefficient of one or several terminals, sending each
 * edit to the caller as a patch with a single property.
 */
import { isNonNegative, type NetworkNode, type NodePatch } from '@marlox/ventilation-core'
import { NumberProperty } from '../../controls/number-property.tsx'
import { ChoiceField } from '../../controls/property-field.tsx'
import { sharedValue } from './shared-value.ts'

/**
 * The choice works with strings, so the boolean is translated both ways, and a missing hasDiffuser
 * reads as 'no'.
 */
const DIFFUSER = [
  { value: 'yes', label: 'Есть' },
  { value: 'no', label: 'Нет' },
] as const

interface TerminalFieldsProps {
  terminals: NetworkNode[]
  resistanceHint: string
  onChange: (patch: NodePatch) => void
}

/**
 * A missing airflow or resistance counts as 0 before the terminals are compared, so one without a
 * value and one with a stored 0 agree and show 0 instead of a mixed state. Zero can also be typed,
 * as both numbers accept whatever is not negative.
 */
export function TerminalFields({ terminals, resistanceHint, onChange }: TerminalFieldsProps) {
  return (
    <>
      <NumberProperty
        label="Расход воздуха"
        unit="л/с"
        min={0}
        accepts={isNonNegative}
        value={sharedValue(terminals, node => node.airflowLps ?? 0)}
        onChange={airflowLps => onChange({ airflowLps })}
      />
      <ChoiceField
        label="Диффузор"
        options={DIFFUSER}
        value={sharedValue(terminals, node => (node.hasDiffuser ? 'yes' : 'no'))}
        onChange={chosen => onChange({ hasDiffuser: chosen === 'yes' })}
      />
      <NumberProperty
        label="Коэффициент сопротивления ζ"
        hint={resistanceHint}
        min={0}
        step={0.1}
        accepts={isNonNegative}
        value={sharedValue(terminals, node => node.diffuserResistanceK ?? 0)}
        onChange={diffuserResistanceK => onChange({ diffuserResistanceK })}
      />
    </>
  )
}
