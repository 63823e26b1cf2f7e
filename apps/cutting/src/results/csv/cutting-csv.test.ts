import type { CuttingBoard, CuttingInput, CuttingMaterial } from '@marlox/cutting-core'
import { expect, test } from 'vitest'
import { CSV_EXAMPLE } from './csv-example.ts'
import { type CsvOrder, createCuttingCsv } from './cutting-csv.ts'

const material = (id: string, name: string): CuttingMaterial => ({ id, name, kerfMm: 3, minRemnantMm: 300 })

function board(fields: {
  material?: string
  lengthMm?: number
  copies?: number
  origin?: 'new' | 'offcut'
  partMm?: number
}): CuttingBoard {
  const { material: materialId = 'm', lengthMm = 6000, copies = 1, origin = 'new', partMm = 1200 } = fields
  const remnantMm = lengthMm - 3 * (partMm + 3)
  return {
    id: 'b',
    number: 1,
    copies,
    stock: {
      id: 's',
      label: 'Метка',
      materialId,
      lengthMm,
      quantity: null,
      kerfMm: 3,
      minRemnantMm: 300,
      trimMm: 0,
      origin,
    },
    parts: [
      {
        instanceId: 'p#1',
        partId: 'p',
        label: 'Деталь',
        lengthMm: partMm,
        startMm: 0,
        endMm: partMm,
        cutAfterMm: 3,
        copies: 3,
      },
    ],
    remnantMm,
    reusable: remnantMm >= 300,
    kerfLossMm: 9,
    wasteMm: 9,
  }
}

function order(materials: CuttingMaterial[], boards: CuttingBoard[]): CsvOrder {
  const input: CuttingInput = { schemaVersion: 1, materials, stocks: [], parts: [] }
  return { name: '', dirty: false, boards, input, result: {} as CsvOrder['result'] }
}

async function lines(csv: CsvOrder): Promise<string[]> {
  const blob = await createCuttingCsv(csv)
  expect(blob.type).toBe('text/csv;charset=utf-8')
  const bytes = new Uint8Array(await blob.arrayBuffer())
  expect([...bytes.subarray(0, 3)]).toEqual([0xef, 0xbb, 0xbf])
  const text = new TextDecoder().decode(bytes)
  expect(text.endsWith('\r\n')).toBe(true)
  return text.slice(0, -2).split('\r\n')
}

test('equal boards give one line, and so do their remnants, as the example shows that explains the file', async () => {
  const boards = [board({ copies: 2 }), board({ copies: 1 })]
  expect(await lines(order([material('m', 'доска_200')], boards))).toEqual(CSV_EXAMPLE.split('\n'))
})

test('materials stand in their order, offcuts before new boards', async () => {
  const boards = [
    board({ material: 'unlisted', lengthMm: 3650 }),
    board({ lengthMm: 6000.5 }),
    board({ lengthMm: 4000, origin: 'offcut' }),
    board({ lengthMm: 6000.5, origin: 'offcut' }),
    board({ material: '__unnamed_material__', partMm: 1999.9 }),
  ]
  expect(
    await lines(order([material('__unnamed_material__', 'Default'), material('m', 'Доска; 50"')], boards)),
  ).toEqual([
    'раскрой;По умолчанию;6000;1;0;1999,9;4002,8;6005,7',
    'раскрой;"Доска; 50""";4000;1;0;1200;2403;3606',
    'раскрой;"Доска; 50""";6000,5;2;0;1200;2403;3606',
    'остаток;"Доска; 50""";4000;1;0;391',
    'остаток;"Доска; 50""";6000,5;2;0;2391,5',
    'раскрой;Метка;3650;1;0;1200;2403;3606',
  ])
})

test.each(['=1+1', '+7', '-5', '@A1'])('a material named %s stays text in a spreadsheet', async name => {
  const [line] = await lines(order([material('m', name)], [board({})]))
  expect(line).toMatch(`раскрой;'${name};6000`)
})

test('only a current result is exported, and an abort ends the export', async () => {
  const current = order([], [board({})])
  const failure = 'CSV requires a current cutting result.'
  for (const change of [{ dirty: true }, { boards: [] }, { result: undefined }]) {
    await expect(createCuttingCsv({ ...current, ...change })).rejects.toThrow(failure)
  }
  await expect(createCuttingCsv(current, AbortSignal.abort(new Error('closed')))).rejects.toThrow('closed')
})
