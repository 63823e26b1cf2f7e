import {
  type EnvelopeLayer,
  isCompositeLayer,
  isGapLayer,
  isMaterialLayer,
  type NUMBER_FIELDS,
  type OperationCondition,
} from '@marlox/thermal-core'
import { Field, NameInput, numberFieldText, Select } from '@marlox/ui'
import { roundTo } from '@marlox/ventilation-core'
import { countedLayer } from '../counted-input.ts'
import { wallMaterialById, wallMaterials } from '../reference/materials.ts'
import { OptionalNumberField, WallNumberField } from '../wall-number-field.tsx'
import { type LayerPatch, materialEdit } from './layer-edits.ts'

interface LayerProps {
  layer: EnvelopeLayer
  update: (patch: LayerPatch) => void
}

interface ConditionedProps extends LayerProps {
  condition: OperationCondition
}

const CONDUCTIVITIES = {
  A: { name: 'conductivityA', label: 'λА' },
  B: { name: 'conductivityB', label: 'λБ' },
} as const

/** Binds a number field to a number of the layer, or of its material. None of them can be negative. */
function numbersOf({ layer, update }: LayerProps) {
  return {
    own: (name: (typeof NUMBER_FIELDS.layer)[number]) => ({
      min: 0,
      value: layer[name],
      onChange: (value: number | undefined) => update({ [name]: value }),
    }),
    ofMaterial: (name: (typeof NUMBER_FIELDS.material)[number]) => ({
      min: 0,
      value: layer.material?.[name],
      onChange: (value: number | undefined) => update(materialEdit(layer, { [name]: value })),
    }),
  }
}

export function MainFields({ condition, ...props }: ConditionedProps) {
  const { own, ofMaterial } = numbersOf(props)
  const inForce = CONDUCTIVITIES[condition]
  return (
    <>
      <WallNumberField label="Толщина" unit="мм" {...own('thicknessMm')} />
      {isGapLayer(props.layer) ? (
        <WallNumberField label="R прослойки" unit="м²·К/Вт" step={0.01} {...own('fixedThermalResistance')} />
      ) : (
        <>
          <WallNumberField
            // The undo key must not give one condition what was typed for the other.
            key={inForce.name}
            label={inForce.label}
            unit="Вт/м·К"
            step={0.001}
            {...ofMaterial(inForce.name)}
          />
          <WallNumberField label="ρ" unit="кг/м³" {...ofMaterial('densityKgM3')} />
        </>
      )}
    </>
  )
}

export function FurtherFields({ layer, update, condition }: ConditionedProps) {
  const { own, ofMaterial } = numbersOf({ layer, update })
  const other = CONDUCTIVITIES[condition === 'A' ? 'B' : 'A']
  return (
    <>
      <Field label="Название">
        <NameInput
          label="Название"
          value={layer.name}
          // The material is renamed with the layer that is called after it.
          onChange={name =>
            update({ name, ...(layer.material?.name === layer.name && materialEdit(layer, { name })) })
          }
        />
      </Field>
      <OptionalNumberField
        key={other.name}
        label={`${other.label}, Вт/м·К`}
        step={0.001}
        {...ofMaterial(other.name)}
      />
      <OptionalNumberField
        label="Паропроницаемость, мг/(м·ч·Па)"
        step={0.001}
        {...ofMaterial('vaporPermeability')}
      />
      {isMaterialLayer(layer) && (
        <OptionalNumberField
          label="Допустимый прирост влажности Δw, %"
          step={0.1}
          {...ofMaterial('allowableMoistureIncreasePct')}
        />
      )}
      {layer.kind === 'heterogeneous' && (
        <WallNumberField
          label="Коэффициент однородности"
          {...own('homogeneity')}
          min={0.01}
          max={1}
          step={0.01}
          value={layer.homogeneity ?? 1}
        />
      )}
      {layer.kind === 'membrane' && (
        <>
          <OptionalNumberField label="Масса по паспорту, кг/м²" step={0.01} {...own('surfaceMassKgM2')} />
          <OptionalNumberField label="Rп, м²·ч·Па/мг" step={0.01} {...own('fixedVaporResistance')} />
        </>
      )}
      {isCompositeLayer(layer) && <SecondMaterialFields layer={layer} update={update} />}
    </>
  )
}

function SecondMaterialFields({ layer, update }: LayerProps) {
  const { secondaryMaterial: material, secondaryFraction } = countedLayer(layer)
  // The thermal calculator's draft may name a material that this table lacks.
  const foreign = material && !wallMaterials.some(({ id }) => id === material.id) ? [material] : []
  return (
    <>
      <Field label="Второй материал">
        <Select
          label="Второй материал"
          value={material!.id}
          options={[...foreign, ...wallMaterials].map(({ id, name }) => ({ value: id, label: name }))}
          onChange={id => update({ secondaryMaterial: wallMaterialById(id) ?? material })}
        />
      </Field>
      <WallNumberField
        label="Доля второго материала"
        unit="%"
        min={0}
        max={100}
        // The field keeps a typed text only while it gets the same number back.
        value={roundTo(secondaryFraction! * 100, 8)}
        show={percent => numberFieldText(roundTo(percent!, 4))}
        onChange={percent => update({ secondaryFraction: percent / 100 })}
      />
    </>
  )
}
