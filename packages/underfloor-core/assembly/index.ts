// The compiled section solver, in AssemblyScript. It gives the answers of the built-in solver (`src/section`) on
// the same mesh, but factorises each geometry once and so needs a few iterations where that needs thousands.
import { agreeExchange } from './section/exchange'
import { Field } from './section/field'
import { Floor } from './section/floor'
import { Report } from './section/report'
import { Section } from './section/section'
import { Responses } from './selection/responses'
import { Selection } from './selection/selection'
import { Status } from './status'

const sectionInput = new StaticArray<f64>(21)
const selectionInput = new StaticArray<f64>(32)
const selectionOutput = new StaticArray<f64>(11)
const waterTable = new StaticArray<f64>(80)
const report = new Report()

const SUPPLY_SLOT = 3

export function section_input(): usize {
  return changetype<usize>(sectionInput)
}

export function section_output(): usize {
  return changetype<usize>(report.figures)
}

export function section_profile(): usize {
  return changetype<usize>(report.surfaceProfile)
}

export function section_screed_profile(): usize {
  return changetype<usize>(report.screedProfile)
}

export function selection_input(): usize {
  return changetype<usize>(selectionInput)
}

export function selection_output(): usize {
  return changetype<usize>(selectionOutput)
}

export function selection_water(): usize {
  return changetype<usize>(waterTable)
}

function calculateAndReport(section: Section, supplyC: f64, returnC: f64): Status {
  const field = new Field(section)
  const status = agreeExchange(field, supplyC, returnC)
  return status === Status.Success ? report.write(field) : status
}

export function section_calculate(): Status {
  const floor = new Floor(sectionInput)
  const section = new Section(floor)
  if (section.status !== Status.Success) return section.status
  return calculateAndReport(section, floor.supplyC, floor.returnC)
}

export function section_fit(targetSurfaceC: f64): Status {
  const floor = new Floor(sectionInput)
  const dropC = floor.supplyC - floor.returnC
  if (!(dropC > 0 && isFinite(dropC))) return Status.SupplyNotAboveReturn
  const section = new Section(floor)
  if (section.status !== Status.Success) return section.status

  const responses = new Responses(section)
  const status = responses.aimAt(targetSurfaceC)
  if (status !== Status.Success) return status === Status.NoWaterTemperature ? Status.NoFit : status
  const supplyC = responses.meanWaterC + dropC / 2
  sectionInput[SUPPLY_SLOT] = supplyC
  return calculateAndReport(section, supplyC, supplyC - dropC)
}

export function section_select(): Status {
  const selection = new Selection(new Floor(sectionInput), selectionInput, waterTable, report)
  const status = selection.run()
  selection.writeTo(selectionOutput)
  return status
}
