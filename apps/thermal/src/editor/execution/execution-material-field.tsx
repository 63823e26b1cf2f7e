import type { ThermalMaterial } from '@marlox/thermal-core'
import { Button, Disclosure } from '@marlox/ui'
import { ChevronDown } from 'lucide-react'
import { OWN_GROUP } from '../../library/entry.ts'
import { LayerKindIcon } from '../../texts/icons.tsx'
import { MaterialPropertiesForm } from '../catalogue/material-properties-form.tsx'

interface ExecutionMaterialFieldProps {
  label: string
  material: ThermalMaterial | undefined
  onChoose: () => void
  onChange: (material: ThermalMaterial) => void
}

/** One material of a layer's make-up: what it is, and its values. */
export function ExecutionMaterialField({ label, material, onChoose, onChange }: ExecutionMaterialFieldProps) {
  const own = material?.category === OWN_GROUP
  const name = material?.name ?? 'Выбрать материал'
  return (
    <div className="thermal-material-field">
      <span className="ui-field-caption">{label}</span>
      <Button aria-label={`${label}: ${name}`} aria-haspopup="dialog" onClick={onChoose}>
        <LayerKindIcon kind="solid" />
        <b>{name}</b>
        <ChevronDown size={14} aria-hidden />
      </Button>
      {material && (
        // The values of an own material are still to be given: it starts open.
        <Disclosure key={String(own)} title="Параметры материала" open={own}>
          <MaterialPropertiesForm key={material.id} material={material} onChange={onChange} />
        </Disclosure>
      )}
    </div>
  )
}
