import { type EnvelopeLayer, isCompositeLayer, isGapLayer, type NUMBER_FIELDS } from '@marlox/thermal-core'
import { Field, numberFieldText, parseNumberField, Select, TextInput } from '@marlox/ui'
import { roundTo } from '@marlox/ventilation-core'
import { wallMaterialById, wallMaterials } from '../reference/materials.ts'
import { OptionalNumberField, WallNumberField } from '../wall-number-field.tsx'
import {
  DEFAULT_SECOND_FRACTION,
  DEFAULT_SECOND_MATERIAL_ID,
  type LayerPatch,
  materialEdit,
} from './layer-edits.ts'

interface LayerProps {
  layer: EnvelopeLayer
  update: (patch: LayerPatch) => void
}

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

export function MainFields(props: LayerProps) {
  const { own, ofMaterial } = numbersOf(props)
  return (
    <>
      <WallNumberField
        label="Толщина"
        unit="мм"
        read={props.layer.kind === 'membrane' ? readFilmThickness : undefined}
        {...own('thicknessMm')}
      />
      {isGapLayer(props.layer) ? (
        <WallNumberField label="R прослойки" unit="м²·К/Вт" step={0.01} {...own('fixedThermalResistance')} />
      ) : (
        <>
          <WallNumberField label="λБ" unit="Вт/м·К" step={0.001} {...ofMaterial('conductivityB')} />
          <WallNumberField label="ρ" unit="кг/м³" {...ofMaterial('densityKgM3')} />
        </>
      )}
    </>
  )
}

/** A film may do without a thickness. */
function readFilmThickness(text: string): number {
  return text.trim() === '' ? 0 : parseNumberField(text)
}

export function FurtherFields({ layer, update }: LayerProps) {
  const { own, ofMaterial } = numbersOf({ layer, update })
  return (
    <>
      <Field label="Название">
        <TextInput
          label="Название"
          value={layer.material?.name ?? layer.name}
          onChange={name => update({ name, ...materialEdit(layer, { name }) })}
        />
      </Field>
      <OptionalNumberField label="λА, Вт/м·К" step={0.001} {...ofMaterial('conductivityA')} />
      <OptionalNumberField
        label="Паропроницаемость, мг/(м·ч·Па)"
        step={0.001}
        {...ofMaterial('vaporPermeability')}
      />
      <OptionalNumberField
        label="Допустимый прирост влажности Δw, %"
        step={0.1}
        {...ofMaterial('allowableMoistureIncreasePct')}
      />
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
  const { secondaryMaterial: material, secondaryFraction = DEFAULT_SECOND_FRACTION } = layer
  // The thermal calculator's draft may name a material that this table lacks.
  const foreign = material && !wallMaterials.some(({ id }) => id === material.id) ? [material] : []
  return (
    <>
      <Field label="Второй материал">
        <Select
          label="Второй материал"
          value={material?.id ?? DEFAULT_SECOND_MATERIAL_ID}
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
        value={roundTo(secondaryFraction * 100, 8)}
        show={percent => numberFieldText(Math.round(percent!))}
        onChange={percent => update({ secondaryFraction: percent / 100 })}
      />
    </>
  )
}
