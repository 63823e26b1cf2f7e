/*
 * Shows the parameters of one layer and turns each edit into a patch for `update`, keeping no copy
 * of the layer itself. A new kind goes through `kindPatch`, which adds the values that kind can't
 * start without. Material fields go through `change`, which builds a whole material from the
 * current one. Gaps get a resistance field in place of λ and ρ and no further fields; for other
 * layers `FurtherFields` picks by kind and hands composite ones on to `SecondMaterial`.
 */
import {
  cloneMaterial,
  defaultMortarMaterial,
  defaultStudMaterial,
  type EnvelopeLayer,
  isCompositeLayer,
  isGapLayer,
  type LayerKind,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import {
  Checkbox,
  Disclosure,
  IconButton,
  NameInput,
  NumberField,
  numberFieldText,
  oncePerPress,
  parseNumberField,
  Select,
} from '@marlox/ui'
import { ArrowDown, ArrowUp, Copy, Trash2, TriangleAlert } from 'lucide-react'
import { customMaterial } from '../../library/custom-material.ts'
import { layerKindNames } from '../../texts/layer-kinds.ts'
import { LayerMaterialSearch } from './layer-material-search.tsx'

interface LayerCardProps {
  layer: EnvelopeLayer
  /** From 0, the room side first. */
  index: number
  /**
   * Together with `index` it tells which end the layer stands at; with a single layer both move
   * buttons are disabled.
   */
  total: number
  /**
   * Shown as an alert at the foot of the card; an empty text shows nothing.
   */
  errorMessage?: string
  /**
   * Receives only the changed top-level fields. A changed material is passed whole, so the
   * receiver has to merge the layer but not the material.
   */
  update: (patch: Partial<EnvelopeLayer>) => void
  remove: () => void
  duplicate: () => void
  /** −1 towards the room, +1 towards the outside. */
  move: (step: -1 | 1) => void
}

/**
 * The order here is the order in the list of kinds, and a kind missing here can't be chosen in the
 * card.
 */
const KIND_GROUPS: readonly { label: string; kinds: readonly LayerKind[] }[] = [
  { label: 'Исполнение материала', kinds: ['solid', 'heterogeneous', 'frame', 'cross-frame', 'masonry'] },
  { label: 'Специальный слой', kinds: ['membrane', 'air-gap', 'ventilated-gap'] },
]

/** Studs and mortar don't take each other's place. */
function needsSecondMaterial(layer: EnvelopeLayer, kind: LayerKind): boolean {
  if (!isCompositeLayer({ kind })) return false
  // Compares whether each side is masonry. From frame to masonry that is false against true, so
  // the studs give way to mortar; between two composite kinds other than masonry both are false
  // and the second material stays.
  const isOtherRole = isCompositeLayer(layer) && (layer.kind === 'masonry') !== (kind === 'masonry')
  return isOtherRole || !layer.secondaryMaterial
}

/**
 * Holds just what the new kind needs: a `false` spread into an object adds nothing, so a change to
 * solid yields `kind` alone. The fraction returns to 0.1 only together with a new second material,
 * so a share the user has set outlives a change that keeps the material. Both gap kinds overwrite
 * the fixed resistance, with 0.16 or 0. Fields of the former kind are not cleared.
 */
function kindPatch(layer: EnvelopeLayer, kind: LayerKind): Partial<EnvelopeLayer> {
  return {
    kind,
    ...(needsSecondMaterial(layer, kind) && {
      secondaryMaterial: kind === 'masonry' ? defaultMortarMaterial() : defaultStudMaterial(),
      secondaryFraction: 0.1,
    }),
    ...(kind === 'air-gap' && { fixedThermalResistance: 0.16 }),
    ...(kind === 'ventilated-gap' && { fixedThermalResistance: 0 }),
  }
}

/** Every parameter of one layer. */
export function LayerCard({
  layer,
  index,
  total,
  errorMessage,
  update,
  remove,
  duplicate,
  move,
}: LayerCardProps) {
  const { material } = layer
  const gap = isGapLayer(layer)
  // An edited material counts as the user's own, so `custom` comes last, where no earlier field
  // can override it. The id and the other values stay as they were. A layer without a material
  // starts from a fresh custom one: entering λ 0.04 gives «Свой материал» with `conductivityB`
  // 0.04.
  const change = (fields: Partial<ThermalMaterial>) =>
    update({ material: { ...(material ?? customMaterial('Свой материал')), ...fields, custom: true } })
  // λБ is edited here and λА among the further fields, whichever condition the calculation uses.
  // Gaps must not get those further fields, because editing one through `change` would give the
  // gap a material.
  return (
    <div className="thermal-card">
      <div className="thermal-card-head">
        <Select
          label={`Тип слоя ${index + 1}`}
          value={layer.kind}
          options={KIND_GROUPS.flatMap(({ label, kinds }) =>
            kinds.map(value => ({ value, label: layerKindNames[value], group: label })),
          )}
          onChange={kind => update(kindPatch(layer, kind))}
        />
        <IconButton label="Переместить внутрь" disabled={index === 0} onClick={() => move(-1)}>
          <ArrowUp size={15} aria-hidden />
        </IconButton>
        <IconButton label="Переместить наружу" disabled={index === total - 1} onClick={() => move(1)}>
          <ArrowDown size={15} aria-hidden />
        </IconButton>
        <IconButton label="Копировать" {...oncePerPress(duplicate)}>
          <Copy size={15} aria-hidden />
        </IconButton>
        <IconButton label="Удалить" {...oncePerPress(remove)}>
          <Trash2 size={15} aria-hidden />
        </IconButton>
      </div>
      {!gap && (
        <p>
          <b>{material?.name ?? layer.name}</b>
          <br />
          <small>Материал заменяется через его название в таблице слоёв.</small>
        </p>
      )}
      <div className="thermal-execution-row">
        <NumberField
          label="Толщина"
          unit="мм"
          min={0}
          value={layer.thicknessMm}
          onChange={thicknessMm => update({ thicknessMm })}
        />
        {gap ? (
          <NumberField
            label="R прослойки"
            optional
            unit="м²·К/Вт"
            min={0}
            step={0.01}
            value={layer.fixedThermalResistance}
            onChange={fixedThermalResistance => update({ fixedThermalResistance })}
          />
        ) : (
          <>
            <NumberField
              label="λБ"
              unit="Вт/м·К"
              min={0}
              step={0.001}
              value={material?.conductivityB}
              onChange={conductivityB => change({ conductivityB })}
            />
            <NumberField
              label="ρ"
              unit="кг/м³"
              min={0}
              value={material?.densityKgM3}
              onChange={densityKgM3 => change({ densityKgM3 })}
            />
          </>
        )}
      </div>
      <Disclosure title="Дополнительные параметры">
        {!gap && <FurtherFields layer={layer} update={update} change={change} />}
      </Disclosure>
      <Checkbox checked={layer.enabled} onChange={checked => update({ enabled: checked })}>
        Учитывать слой
      </Checkbox>
      {errorMessage && (
        <p role="alert" className="ui-message is-risk">
          <TriangleAlert size={14} aria-hidden /> {errorMessage}
        </p>
      )}
    </div>
  )
}

/**
 * A membrane loses λА and Δw and gains its surface mass and vapour resistance; a heterogeneous
 * layer gains the homogeneity. That field shows 1 while the layer has none, and the 1 isn't stored
 * until the user edits it.
 */
function FurtherFields({
  layer,
  update,
  change,
}: Pick<LayerCardProps, 'layer' | 'update'> & { change: (fields: Partial<ThermalMaterial>) => void }) {
  const { material, kind } = layer
  const membrane = kind === 'membrane'
  return (
    <div className="thermal-properties">
      <label className="ui-field thermal-properties-name">
        <span className="ui-field-caption">Название</span>
        <NameInput
          label="Название"
          value={material?.name ?? layer.name}
          onChange={name => {
            // The name lives in two places and is written by two calls. The second spreads the
            // material of this render and doesn't carry the layer's name, so each patch must be
            // merged into the latest layer, or one would undo the other. Naming a layer without a
            // material also gives it a custom one.
            update({ name })
            change({ name })
          }}
        />
      </label>
      {!membrane && (
        <NumberField
          label="λА, Вт/м·К"
          step={0.001}
          value={material?.conductivityA}
          onChange={conductivityA => change({ conductivityA })}
        />
      )}
      <NumberField
        label="Паропроницаемость, мг/(м·ч·Па)"
        optional
        step={0.01}
        value={material?.vaporPermeability}
        onChange={vaporPermeability => change({ vaporPermeability })}
      />
      {!membrane && (
        <NumberField
          label="Допустимый прирост влажности Δw, %"
          optional
          min={0}
          step={0.1}
          value={material?.allowableMoistureIncreasePct}
          onChange={allowableMoistureIncreasePct => change({ allowableMoistureIncreasePct })}
        />
      )}
      {kind === 'heterogeneous' && (
        <NumberField
          label="Коэффициент однородности"
          min={0.01}
          max={1}
          step={0.01}
          value={layer.homogeneity ?? 1}
          onChange={homogeneity => update({ homogeneity })}
        />
      )}
      {membrane && (
        <>
          <NumberField
            label="Масса по паспорту, кг/м²"
            optional
            step={0.01}
            value={layer.surfaceMassKgM2}
            onChange={surfaceMassKgM2 => update({ surfaceMassKgM2 })}
          />
          <NumberField
            label="Rп, м²·ч·Па/мг"
            optional
            step={0.01}
            value={layer.fixedVaporResistance}
            onChange={fixedVaporResistance => update({ fixedVaporResistance })}
          />
        </>
      )}
      {isCompositeLayer(layer) && <SecondMaterial layer={layer} update={update} />}
    </div>
  )
}

function SecondMaterial({ layer, update }: Pick<LayerCardProps, 'layer' | 'update'>) {
  // The fraction is stored from 0 to 1 but typed and shown in per cent, so `read` divides by 100
  // and `show` multiplies. A missing fraction appears as 10. Rounding touches the shown text only:
  // 0.125 reads 13 and stays 0.125 in the layer. A fraction that is undefined inside `show`
  // becomes NaN, not 0.
  return (
    <>
      <div className="ui-field thermal-properties-name">
        <span className="ui-field-caption">Второй материал</span>
        <LayerMaterialSearch
          label="Второй материал составного слоя"
          material={layer.secondaryMaterial}
          onSelect={material => update({ secondaryMaterial: cloneMaterial(material) })}
          onCustom={() => update({ secondaryMaterial: customMaterial('Свой второй материал') })}
        />
      </div>
      <NumberField
        label="Доля второго материала"
        unit="%"
        min={0}
        max={1}
        step={0.01}
        value={layer.secondaryFraction ?? 0.1}
        read={text => parseNumberField(text) / 100}
        show={fraction => numberFieldText(Math.round((fraction ?? Number.NaN) * 100))}
        onChange={secondaryFraction => update({ secondaryFraction })}
      />
    </>
  )
}
