/*
 * Draws the form for the make-up chosen in the wizard: solid, frame, masonry or log. The state
 * belongs to the owner; each edit builds a new state and sends it up through onChange, so nothing
 * is kept here. Choosing a material goes out separately through onPick with the slot it is meant
 * for. Frame, masonry and log sizes sit side by side in the state, so editing one leaves the
 * others as they were.
 */
import {
  DEFAULT_FLANGE_WIDTH_MM,
  isMetalMaterial,
  mortarShare,
  type ThermalMaterial,
} from '@marlox/thermal-core'
import { Checkbox, formatFixed, NumberField } from '@marlox/ui'
import { amountFault } from '../../texts/field-faults.ts'
import { ExecutionMaterialField } from './execution-material-field.tsx'
import {
  type ExecutionWizardState,
  type MaterialSlot,
  setCross,
  slotMaterial,
  withSlotMaterial,
} from './execution-state.ts'

interface ExecutionFieldsProps {
  state: ExecutionWizardState
  /** Of the layer that is edited, mm. */
  thicknessMm: number
  /**
   * Receives the whole state, not just the changed fields.
   */
  onChange: (state: ExecutionWizardState) => void
  /**
   * Only asks for a choice; the material arrives later with a new state.
   */
  onPick: (slot: MaterialSlot) => void
}

/** The fields of the selected make-up. */
export function ExecutionFields(props: ExecutionFieldsProps) {
  // Solid and frame both use the fill slot, so the material carries over between these two modes.
  switch (props.state.mode) {
    case 'solid':
      return (
        <>
          <p>Слой рассчитывается по одному выбранному материалу без включений.</p>
          <Material {...props} slot="fill" label="Материал слоя" />
        </>
      )
    case 'frame':
      return <FrameFields {...props} />
    case 'masonry':
      return <MasonryFields {...props} />
    case 'log':
      return <LogFields {...props} />
  }
}

/**
 * Binds a material field to one slot of the state. Edited values go through withSlotMaterial,
 * which keeps the sizes already typed, whereas picking another stud or unit may bring sizes of its
 * own.
 */
function Material({
  state,
  onChange,
  onPick,
  slot,
  label,
}: ExecutionFieldsProps & { slot: MaterialSlot; label: string }) {
  return (
    <ExecutionMaterialField
      label={label}
      material={slotMaterial(state, slot)}
      onChoose={() => onPick(slot)}
      onChange={(material: ThermalMaterial) => onChange(withSlotMaterial(state, slot, material))}
    />
  )
}

/**
 * A length in millimetres. The fault is worked out from the value on each drawing and shown beside
 * it.
 */
function Length({
  label,
  value,
  onChange,
}: {
  label: string
  value: number
  onChange: (value: number) => void
}) {
  return (
    <NumberField
      label={label}
      value={value}
      unit="мм"
      min={0}
      fault={amountFault(value)}
      onChange={onChange}
    />
  )
}

function FrameFields(props: ExecutionFieldsProps) {
  const { state, thicknessMm, onChange } = props
  const { frame } = state
  // The stud's material decides the form: for metal, studWidthMm is the thickness of the sheet and
  // a flange width is asked for as well; for wood, it is the width of the stud.
  const metal = isMetalMaterial(state.stud)
  // The default is shown and counted, but enters the state only once the field is edited.
  const flange = frame.profileFlangeWidthMm ?? DEFAULT_FLANGE_WIDTH_MM
  // Merges into the current frame, so cross members and sizes not named in the call survive.
  const change = (fields: Partial<typeof frame>) => onChange({ ...state, frame: { ...frame, ...fields } })
  // The share of the area in percent, taken over flanges for metal and over studs otherwise.
  // Wooden studs of 50 mm at a step of 600 give 50 / 600 = 8.3 %; flanges of 45 mm at the same
  // step give 7.5 %, however thin the metal is.
  const studShare = formatFixed(((metal ? flange : frame.studWidthMm) / frame.studStepMm) * 100, 1)
  return (
    <>
      <div className="thermal-execution-row">
        <Material {...props} slot="fill" label="Материал заполнения" />
        <Material {...props} slot="stud" label="Материал основных стоек" />
      </div>
      <div className="thermal-execution-row">
        <Length
          label={metal ? 'Толщина металла' : 'Ширина стойки'}
          value={frame.studWidthMm}
          onChange={studWidthMm => change({ studWidthMm })}
        />
        {metal && (
          <Length
            label="Ширина полки"
            value={flange}
            onChange={profileFlangeWidthMm => change({ profileFlangeWidthMm })}
          />
        )}
        <Length label="Шаг стоек" value={frame.studStepMm} onChange={studStepMm => change({ studStepMm })} />
      </div>
      <p className="ui-note">
        Площадь {metal ? 'полок' : 'стоек'}: {studShare} %. Теплоотдача учитывается отдельно для путей через
        каркас и заполнение. Расчёт приближённый{metal && ', без учёта перфорации'}.
      </p>
      <Checkbox checked={state.cross} onChange={checked => onChange(setCross(state, checked))}>
        Перекрёстный каркас
      </Checkbox>
      {state.cross && frame.cross && <CrossFields {...props} thicknessMm={thicknessMm} cross={frame.cross} />}
    </>
  )
}

/**
 * Takes the cross members as a prop of their own, so the type guarantees that they exist;
 * FrameFields draws this only when the box is ticked and the sizes are there. The members take
 * their depth out of the layer: with 150 mm in all and members 50 mm deep, the note gives 100 mm
 * to the main frame.
 */
function CrossFields({
  cross,
  ...props
}: ExecutionFieldsProps & { cross: NonNullable<ExecutionWizardState['frame']['cross']> }) {
  const { state, thicknessMm, onChange } = props
  // The members are nested two levels down, so the frame and the state around them are both
  // rebuilt.
  const change = (fields: Partial<typeof cross>) =>
    onChange({ ...state, frame: { ...state.frame, cross: { ...cross, ...fields } } })
  return (
    <>
      <Material {...props} slot="cross" label="Материал поперечных брусков" />
      <div className="thermal-execution-row">
        <Length
          label="Ширина бруска"
          value={cross.memberWidthMm}
          onChange={memberWidthMm => change({ memberWidthMm })}
        />
        <Length
          label="Высота бруска"
          value={cross.memberDepthMm}
          onChange={memberDepthMm => change({ memberDepthMm })}
        />
        <Length
          label="Шаг брусков"
          value={cross.memberStepMm}
          onChange={memberStepMm => change({ memberStepMm })}
        />
      </div>
      <p className="ui-note">
        Основной каркас: {formatFixed(thicknessMm - cross.memberDepthMm, 0)} мм · поперечный:{' '}
        {formatFixed(cross.memberDepthMm, 0)} мм
      </p>
    </>
  )
}

/**
 * The share of mortar in the note follows from the sizes of the unit and both joints, so it moves
 * with each of the four fields. mortarShare gives a fraction, hence the factor of 100.
 */
function MasonryFields(props: ExecutionFieldsProps) {
  const { state, onChange } = props
  const { masonry } = state
  const change = (fields: Partial<typeof masonry>) =>
    onChange({ ...state, masonry: { ...masonry, ...fields } })
  return (
    <>
      <div className="thermal-execution-row">
        <Material {...props} slot="unit" label="Блок или кирпич" />
        <Material {...props} slot="mortar" label="Раствор" />
      </div>
      <div className="thermal-execution-row">
        <Length
          label="Длина камня"
          value={masonry.unitWidthMm}
          onChange={unitWidthMm => change({ unitWidthMm })}
        />
        <Length
          label="Высота камня"
          value={masonry.unitHeightMm}
          onChange={unitHeightMm => change({ unitHeightMm })}
        />
      </div>
      <div className="thermal-execution-row">
        <Length
          label="Горизонтальный шов"
          value={masonry.horizontalJointMm}
          onChange={horizontalJointMm => change({ horizontalJointMm })}
        />
        <Length
          label="Вертикальный шов"
          value={masonry.verticalJointMm}
          onChange={verticalJointMm => change({ verticalJointMm })}
        />
      </div>
      <p className="ui-note">Доля раствора: {formatFixed(mortarShare(masonry) * 100, 1)} %</p>
    </>
  )
}

/**
 * Does not use the thickness of the layer: once the state is applied, the diameter becomes that
 * thickness. A layer of 150 mm turned into logs of 220 mm is 220 mm thick.
 */
function LogFields(props: ExecutionFieldsProps) {
  const { state, onChange } = props
  const { log } = state
  const change = (fields: Partial<typeof log>) => onChange({ ...state, log: { ...log, ...fields } })
  return (
    <>
      <Material {...props} slot="log" label="Порода древесины" />
      <div className="thermal-execution-row">
        <Length
          label="Диаметр бревна"
          value={log.diameterMm}
          onChange={diameterMm => change({ diameterMm })}
        />
        <Length
          label="Ширина межвенцового паза"
          value={log.grooveWidthMm}
          onChange={grooveWidthMm => change({ grooveWidthMm })}
        />
      </div>
      <p className="ui-note">
        Тепловое и паровое сопротивление определяются по минимальной толщине в пазу. Это упрощённая одномерная
        оценка.
      </p>
    </>
  )
}
