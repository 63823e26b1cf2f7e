/*
 * Draws the editable rows of the floor's layers and turns every input into a patch of the section.
 * The rows keep no state: they show `section`, call `apply` with the changed fields, and wait for
 * the new section to come back. A select chooses a layer's material or removes the layer, and a
 * number field beside it sets the thickness. Each row carries a `data-build-up-field` name, by
 * which the connector lines find its band in the drawing.
 */
import { Select } from '@marlox/ui'
import {
  coveringDescription,
  type FloorSection,
  insulationDescription,
  insulationUnderSlab,
  SLABS,
  screedDescription,
  slabDescription,
} from '@marlox/underfloor-core'
import type { ReactNode } from 'react'
import { NumberField } from '../number-field/number-field.tsx'
import { type BuildUpLayer, FIRST_UNDER_SLAB_MM } from './build-up-layer.ts'
import { BuildUpHelp } from './help/build-up-help.tsx'
import {
  coveringOfValue,
  coveringOptions,
  coveringValue,
  INSULATION_OPTIONS,
  LOWER_MEDIUM_OPTIONS,
  SCREED_OPTIONS,
  SLAB_OPTIONS,
} from './layer-options.ts'
import styles from './section-fields.module.css'

interface SectionFieldsProps {
  section: FloorSection
  /**
   * A field that is present but undefined, as in `{ slab: undefined }`, asks for the layer to be
   * removed. Nested layers are passed whole, not as single changed fields.
   */
  apply: (patch: Partial<FloorSection>, isBroughtBack?: boolean) => void
  notify: (text: string) => void
}

/** One row for each layer of the floor, in the order of the drawing. */
export function SectionFields(props: SectionFieldsProps) {
  const { section, apply, notify } = props
  return (
    <div className={styles.rows}>
      <div className={styles.row} data-build-up-field="upperAir">
        <span className={styles.double}>Температура воздуха в помещении</span>
        <NumberField
          compact
          label="Температура воздуха в помещении"
          unit="°C"
          value={section.airAboveC}
          apply={airAboveC => apply({ airAboveC })}
          notify={notify}
        />
      </div>
      <CoveringRow {...props} />
      <ScreedRow {...props} />
      <InsulationRow {...props} />
      <SlabRow {...props} />
      <UnderSlabRow {...props} />
      <LowerMediumRow {...props} />
    </div>
  )
}

interface RowProps {
  layer: BuildUpLayer
  label: string
  section: FloorSection
  children: ReactNode
}

/**
 * The one `layer` name ties the row to its band and also picks the help text, so it must equal the
 * band's `data-build-up-layer`.
 */
function Row({ layer, label, section, children }: RowProps) {
  return (
    <div className={styles.row} data-build-up-field={layer}>
      <BuildUpHelp label={label} kind={layer} section={section} />
      {children}
    </div>
  )
}

/**
 * Kind and thickness are chosen together, since a covering comes in fixed thicknesses. The option
 * value packs both, such as `laminate:9`, and '' turns into an undefined covering.
 */
function CoveringRow({ section, apply }: SectionFieldsProps) {
  return (
    <Row layer="covering" label="Напольное покрытие" section={section}>
      <Select
        label="Напольное покрытие"
        className={styles.double}
        title={coveringDescription(section.covering)}
        value={coveringValue(section.covering)}
        options={coveringOptions(section.covering)}
        onChange={value => apply({ covering: coveringOfValue(value) })}
      />
    </Row>
  )
}

/**
 * A section without a screed kind is shown as cement, the same default as in the comparison; the
 * kind is written only when the user picks one.
 */
function ScreedRow({ section, apply, notify }: SectionFieldsProps) {
  return (
    <Row layer="screed" label="Стяжка" section={section}>
      <Select
        label="Тип стяжки"
        title={screedDescription(section.screedKind)}
        value={section.screedKind ?? 'cement'}
        options={SCREED_OPTIONS}
        onChange={screedKind => apply({ screedKind })}
      />
      <NumberField
        compact
        label="Стяжка, всего"
        unit="мм"
        value={section.screedMm}
        apply={screedMm => apply({ screedMm })}
        notify={notify}
      />
    </Row>
  )
}

/**
 * Switching off sets a flag and leaves the kind and thickness in the section. With 80 mm stored,
 * going to no insulation and then to another kind brings 80 mm back. The thickness field is blank
 * and disabled meanwhile, so the hidden number cannot be edited.
 */
function InsulationRow({ section, apply, notify }: SectionFieldsProps) {
  const { insulationDisabled, insulationKind = 'xps', insulationMm } = section
  return (
    <Row layer="insulation" label="Утеплитель" section={section}>
      <Select
        label="Утеплитель"
        title={
          insulationDisabled
            ? 'Без утеплителя под стяжкой'
            : insulationDescription(insulationMm, insulationKind)
        }
        value={insulationDisabled ? '' : insulationKind}
        options={INSULATION_OPTIONS}
        onChange={kind =>
          apply(kind ? { insulationDisabled: false, insulationKind: kind } : { insulationDisabled: true })
        }
      />
      <NumberField
        compact
        label="Толщина утеплителя"
        unit="мм"
        value={insulationDisabled ? undefined : insulationMm}
        disabled={insulationDisabled}
        apply={insulationMm => apply({ insulationMm })}
        notify={notify}
      />
    </Row>
  )
}

/**
 * Another kind starts at its own standard thickness from `SLABS`, so a typed thickness is lost on
 * a change of kind. Editing the thickness copies the slab to keep its kind; with no slab the patch
 * stays undefined instead of making a slab without a kind.
 */
function SlabRow({ section, apply, notify }: SectionFieldsProps) {
  const { slab } = section
  return (
    <Row layer="slab" label="Перекрытие" section={section}>
      <Select
        label="Перекрытие"
        title={slabDescription(slab)}
        value={slab?.kind ?? ''}
        options={SLAB_OPTIONS}
        onChange={kind => apply({ slab: kind ? { kind, thicknessMm: SLABS[kind].thicknessMm } : undefined })}
      />
      <NumberField
        compact
        label="Толщина перекрытия"
        unit="мм"
        value={slab?.thicknessMm}
        disabled={!slab}
        apply={thicknessMm => apply({ slab: slab && { ...slab, thicknessMm } })}
        notify={notify}
      />
    </Row>
  )
}

/** Without a slab the insulation stays stored, and comes back with the slab. */
function UnderSlabRow({ section, apply, notify }: SectionFieldsProps) {
  const stored = section.insulationBelowSlab
  // A change of kind keeps this thickness: stone wool of 100 mm becomes XPS of 100 mm. Choosing
  // none removes the stored layer together with its thickness, so the next choice starts again at
  // 50.
  const thicknessMm = stored?.thicknessMm ?? FIRST_UNDER_SLAB_MM
  // The select shows the stored kind even without a slab, but is disabled then. The thickness
  // field asks `insulationUnderSlab` instead, so it opens only when the layer is really in use.
  return (
    <Row layer="bottomInsulation" label="Утеплитель под перекрытием" section={section}>
      <Select
        label="Утеплитель под перекрытием"
        title={
          stored
            ? insulationDescription(thicknessMm, stored.kind)
            : 'Дополнительный слой утеплителя под перекрытием'
        }
        value={stored?.kind ?? ''}
        options={INSULATION_OPTIONS}
        disabled={!section.slab}
        onChange={kind => apply({ insulationBelowSlab: kind ? { kind, thicknessMm } : undefined })}
      />
      <NumberField
        compact
        label="Толщина утеплителя под перекрытием"
        unit="мм"
        value={stored?.thicknessMm}
        disabled={!insulationUnderSlab(section)}
        apply={thicknessMm => apply({ insulationBelowSlab: stored && { ...stored, thicknessMm } })}
        notify={notify}
      />
    </Row>
  )
}

/**
 * Switching to ground patches the boundary alone and hides the temperature field, so the air
 * temperature is not overwritten and shows again on return to air. The field's `isBroughtBack` has
 * to be passed on, because `changeSection` in `useUnderfloor` needs it to tell a return to the
 * settlement's temperature from a newly typed one.
 */
function LowerMediumRow({ section, apply, notify }: SectionFieldsProps) {
  const { lowerBoundary = 'air' } = section
  return (
    <Row layer="lowerAir" label="Среда снизу" section={section}>
      <Select
        label="Среда снизу"
        title="Грунт: R = 2,1 м²·К/Вт; температура из климатического модуля"
        value={lowerBoundary}
        options={LOWER_MEDIUM_OPTIONS}
        onChange={lowerBoundary => apply({ lowerBoundary })}
      />
      {lowerBoundary === 'air' && (
        <NumberField
          compact
          label="Температура воздуха снизу"
          unit="°C"
          value={section.airBelowC}
          apply={(airBelowC, isBroughtBack) => apply({ airBelowC }, isBroughtBack)}
          notify={notify}
        />
      )}
    </Row>
  )
}
