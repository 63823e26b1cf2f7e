import readExcelFile from 'read-excel-file/node'
import { IFCFLOWFITTING, IFCFLOWSEGMENT, IFCPROJECT, IfcAPI } from 'web-ifc'

/** The rows of each sheet, as a reader that is not ours finds them. */
export async function readWorkbook(bytes: Uint8Array): Promise<Record<string, unknown[][]>> {
  const sheets = await readExcelFile(Buffer.from(bytes))
  return Object.fromEntries(sheets.map(({ sheet, data }) => [sheet, data]))
}

/** The model, as a reader that is not ours finds it. */
export async function readIfc(bytes: Uint8Array) {
  const api = new IfcAPI()
  await api.Init()
  const model = api.OpenModel(bytes)
  const all = (type: number) =>
    [...api.GetLineIDsWithType(model, type)].map(id => api.GetLine(model, id, true))
  const found = {
    schema: api.GetModelSchema(model),
    name: all(IFCPROJECT)[0].Name.value as string,
    ducts: all(IFCFLOWSEGMENT).map(duct => ({
      id: duct.GlobalId.value as string,
      name: duct.Name.value as string,
      description: duct.Description.value as string,
      start: duct.ObjectPlacement.RelativePlacement.Location.Coordinates.map(
        (coordinate: { value: number }) => coordinate.value,
      ) as number[],
    })),
    fittings: all(IFCFLOWFITTING).map(fitting => ({
      id: fitting.GlobalId.value as string,
      kind: fitting.Name.value as string,
    })),
  }
  api.CloseModel(model)
  return found
}
