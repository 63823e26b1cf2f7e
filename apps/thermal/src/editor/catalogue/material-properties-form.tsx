import type { ThermalMaterial } from '@marlox/thermal-core'
import { NameInput, NumberField } from '@marlox/ui'
import { catalogueProperties, OPTIONAL_PROPERTIES } from '../../texts/catalogue.ts'
import { amountFault } from '../../texts/field-faults.ts'

interface MaterialPropertiesFormProps {
  material: ThermalMaterial
  onChange: (material: ThermalMaterial) => void
}

export function MaterialPropertiesForm({ material, onChange }: MaterialPropertiesFormProps) {
  return (
    <div className="thermal-properties">
      <label className="ui-field thermal-properties-name">
        <span className="ui-field-caption">Название материала</span>
        <NameInput
          label="Название материала"
          value={material.name}
          onChange={name => onChange({ ...material, name, custom: true })}
        />
      </label>
      {catalogueProperties.map(({ property, label }) => (
        <NumberField
          key={property}
          label={label}
          value={material[property]}
          fault={amountFault(material[property])}
          min={0}
          optional={OPTIONAL_PROPERTIES.has(property)}
          step={STEPS[property]}
          onChange={value => {
            const { [property]: _, ...rest } = material
            onChange({ ...rest, ...(Number.isFinite(value) && { [property]: value }), custom: true })
          }}
        />
      ))}
    </div>
  )
}

const STEPS = {
  conductivityA: 0.001,
  conductivityB: 0.001,
  densityKgM3: 1,
  vaporPermeability: 0.01,
  allowableMoistureIncreasePct: 0.1,
}
