import { pdfPageTexts } from '@marlox/testing/pdf'
import { strFromU8, unzipSync } from 'fflate'
import { describe, expect, it } from 'vitest'
import { verdictOf } from '../calculation/verdict.ts'
import { createDefaultProject } from '../document/default-project.ts'
import type { ProjectFile } from '../document/types.ts'
import { tower } from '../testing/large-projects.ts'
import {
  addWindow,
  at,
  drawLine,
  duct,
  node,
  openEditor,
  sketchWalls,
  throughJson,
} from '../testing/projects.ts'
import { readIfc, readWorkbook } from '../testing/readers.ts'
import { safeFileName } from './exported-file.ts'
import { exportIfc } from './ifc.ts'
import { exportCalculationPdf } from './report.ts'
import { exportCalculationXlsx } from './spreadsheet.ts'

const NO_NETWORK = { nodes: [], segments: [], fanSlots: [] }

function calculated(fields: Partial<ProjectFile> = {}): ProjectFile {
  const editor = openEditor(fields)
  editor.calculate()
  return editor.project
}

it('gives other readers what was drawn: two levels with walls and windows, and two systems', async () => {
  const editor = openEditor(NO_NETWORK)
  editor.renameProject('Склад: корпус 2')
  for (const levelId of ['layer-default', 'layer-1']) {
    editor.setActiveLayer(levelId)
    const [front] = sketchWalls(editor, at(0, -5), at(12, -5), at(12, 5), at(0, 5), at(0, -5))
    editor.generateWalls()
    addWindow(editor, `window-${levelId}`, front!, 2)
  }

  editor.addSource(at(0, 0, 2.5))
  for (const y of [-3, 3]) editor.addTerminal(at(6, y, 2.5))
  drawLine(editor, at(6, -3, 2.5), at(6, 3, 2.5))
  drawLine(editor, at(0, 0, 2.5), at(6, 0, 2.5))
  editor.setComponentKind('filter')
  editor.addComponent(editor.project.segments.at(-1)!.id, at(1.5, 0, 2.5), 0.25)

  editor.addSystem()
  editor.setTerminalKind('exhaust')
  editor.addSource(at(3, 0, 0.5))
  editor.addTerminal(at(3, 4, 5.5))
  editor.updateTerminal(editor.project.nodes.at(-1)!.id, { airflowLps: 50 })
  drawLine(editor, at(3, 0, 0.5), at(3, 0, 5.5), at(3, 4, 5.5))

  editor.calculate()
  editor.setProject(throughJson(editor.project))
  const { project } = editor
  expect([project.building!.walls.length, project.building!.openings!.length]).toEqual([8, 2])
  const ids = project.segments.map(({ id }) => id.slice(0, 8))
  const drawn = [
    { lengthM: 3, flowM3h: 360, label: 'Ø160', start: [6, -3, 2.5] },
    { lengthM: 3, flowM3h: 360, label: 'Ø160', start: [6, 0, 2.5] },
    { lengthM: 6, flowM3h: 720, label: 'Ø250', start: [0, 0, 2.5] },
    { lengthM: 5, flowM3h: 180, label: 'Ø125', start: [3, 0, 0.5] },
    { lengthM: 4, flowM3h: 180, label: 'Ø125', start: [3, 0, 5.5] },
  ]
  const files = [
    await exportCalculationXlsx(project),
    await exportCalculationPdf(project),
    exportIfc(project),
  ] as const
  expect(files.map(file => file.fileName)).toEqual(
    ['xlsx', 'pdf', 'ifc'].map(kind => `Склад- корпус 2.${kind}`),
  )

  const workbook = await readWorkbook(files[0].bytes)
  expect(workbook['Расчёт участков']!.slice(1).map(row => row.slice(0, 4))).toEqual(
    drawn.map(({ lengthM, flowM3h, label }, index) => [ids[index], lengthM, flowM3h, label]),
  )
  expect(workbook.Спецификация!.slice(1).map(row => row.slice(1, 4).join(' '))).toEqual([
    'Воздуховод Ø160 6 м',
    'Воздуховод Ø250 6 м',
    'Воздуховод Ø125 9 м',
    'Тройник 1 шт.',
    'Отвод 1 шт.',
    'Фильтр 1 шт.',
  ])

  const report = (await pdfPageTexts(files[1].bytes)).join(' ')
  for (const [index, { flowM3h, label }] of drawn.entries())
    expect(report).toContain(`${ids[index]} ${flowM3h} ${label}`)
  expect(report).toContain('Склад: корпус 2')
  expect(report).toContain('900 м³/ч')
  // The riser of the second system passes through the main duct of the first.
  expect(report).toContain(`Коллизии ${ids[2]} / ${ids[3]} Допущения`)

  const model = await readIfc(files[2].bytes)
  expect(model).toMatchObject({
    schema: 'IFC4',
    name: 'Склад: корпус 2',
    fittings: [{ kind: 'tee' }, { kind: 'elbow' }],
  })
  expect(model.ducts).toEqual(
    drawn.map(({ lengthM, flowM3h, label, start }, index) => ({
      id: expect.stringMatching(`^${ids[index]}[0-9a-f]{14}$`),
      name: `Воздуховод ${label}`,
      description: `L=${lengthM}.000m; Q=${flowM3h}.0m3/h`,
      start,
    })),
  )
})

it.each([exportCalculationXlsx, exportCalculationPdf, exportIfc])(
  '%o asks for a calculation first',
  async write => {
    await expect(async () => write(createDefaultProject())).rejects.toThrow('Сначала выполните расчёт')
  },
)

it.each([
  ['a/b:c', 'a-b-c'],
  [' ..\\"x"|<y>* ', '..-x-y-'],
  ['???', '-'],
  ['  ', 'vent-project'],
])('names the file of "%s" %s', (name, stem) => {
  expect(safeFileName(name)).toBe(stem)
})

it('tells on paper too what keeps a calculated network from being a pass', async () => {
  const { nodes, segments } = createDefaultProject()
  const source = node('second', at(-2, 4), { kind: 'source' })
  const back = node('back', at(-4, 0), { kind: 'exhaust', airflowLps: 50, hasDiffuser: true })
  const ring = [duct('second-n1'), duct('second-n2')]
  const editor = openEditor({
    nodes: [...nodes, source, back],
    segments: [...segments, ...ring, duct('n1-back')],
  })
  editor.setActiveSystem('system-default')
  editor.addSource(at(1, -1))
  drawLine(editor, at(1, -1), at(1, 1))
  editor.updateScenario({ mode: 'verification', maxVelocityMs: 3 })
  editor.calculate()

  const { tone, reasons } = verdictOf(editor.project)
  expect([tone, reasons.length]).toEqual(['warning', 8])
  const [page] = await pdfPageTexts((await exportCalculationPdf(editor.project)).bytes)
  expect(page).toContain(`Статус Расчёт выполнен ${reasons.join(' ')}`)
  const workbook = await readWorkbook((await exportCalculationXlsx(editor.project)).bytes)
  const verdict = ['Расчёт выполнен', ...reasons].join(' · ')
  expect(workbook.Диагностика![1]).toEqual(['warning', 'STATUS', verdict, null])
  const codes = workbook.Диагностика!.map(([level, code]) => `${level} ${code}`)
  expect(codes).toEqual(
    expect.arrayContaining(['warning VELOCITY_LIMIT', 'warning EXTRA_SOURCE', 'warning CLASH']),
  )
})

it('names the missing fan before the many warnings of the ducts', async () => {
  const nodes = createDefaultProject().nodes.map(node => ({
    ...node,
    airflowLps: 100 * (node.airflowLps ?? 0),
  }))
  const project = calculated({ nodes })
  const [page] = await pdfPageTexts((await exportCalculationPdf(project)).bytes)
  expect(page).toMatch(/ERROR: Демонстрационный каталог не содержит вентилятора.* WARNING: s0/)
  const workbook = await readWorkbook((await exportCalculationXlsx(project)).bytes)
  expect(workbook.Диагностика!.slice(2, 4).map(([, code]) => code)).toEqual(['FAN_RANGE', 'VELOCITY_LIMIT'])
})

describe('the workbook', () => {
  it('has the worked figures under frozen, filtered headers', async () => {
    const project = calculated()
    const { bytes } = await exportCalculationXlsx(project)
    const workbook = await readWorkbook(bytes)
    expect(Object.keys(workbook)).toEqual(['Расчёт участков', 'Спецификация', 'Диагностика'])
    expect(workbook['Расчёт участков']![4]).toEqual([
      's3',
      4,
      504,
      'Ø200',
      4.46,
      5.25,
      1.311,
      'Автоподбор',
      'Ограничение скорости + стандартный ряд',
    ])
    expect(workbook.Диагностика![1]).toEqual(['info', 'STATUS', 'Расчёт выполнен', null])
    expect(workbook.Диагностика![3]).toEqual(['warning', 'FRICTION', 's3: удельные потери 1.31 Па/м.', 's3'])

    const files = unzipSync(bytes)
    const sheet = strFromU8(files['xl/worksheets/sheet1.xml']!)
    expect([...sheet.matchAll(/ width="(\d+)"/g)].map(match => Number(match[1]))).toEqual([
      12, 13, 17, 16, 18, 15, 26, 18, 25,
    ])
    expect(sheet).toMatch(/<pane ySplit="1"[^>]*state="frozen"/)
    expect(sheet).toContain('</sheetData><autoFilter ref="A1:I6"/>')
    expect(strFromU8(files['xl/styles.xml']!)).toContain('<font><name ')
    const properties = strFromU8(files['docProps/core.xml']!)
    expect(properties).toContain('<dc:creator>LUFTARO<')
    expect(properties).toContain(project.result!.createdAt.slice(0, 19))
  })

  it('gives a sheet without rows one header', async () => {
    const { bytes } = await exportCalculationXlsx(calculated(NO_NETWORK))
    expect((await readWorkbook(bytes)).Спецификация).toEqual([['Данные']])
  })

  it('keeps a formula a text, and leaves out a number that is none', async () => {
    const { result, ...project } = calculated({ segments: [duct('n0-n1', { name: '=1+1<&\u0007' })] })
    const segmentResults = [{ ...result!.segmentResults[0]!, flowM3s: Number.NaN, velocityMs: 1 / 0 }]
    const { bytes } = await exportCalculationXlsx({ ...project, result: { ...result!, segmentResults } })
    expect((await readWorkbook(bytes))['Расчёт участков']![1]!.slice(0, 5)).toEqual([
      '=1+1<&',
      4,
      null,
      'Ø100',
      null,
    ])
    expect(strFromU8(unzipSync(bytes)['xl/worksheets/sheet1.xml']!)).not.toContain('<f>')
  })
})

describe('the report', () => {
  it('tells the worked figures', async () => {
    const [page] = await pdfPageTexts((await exportCalculationPdf(calculated())).bytes)
    expect(page).toMatch(/Сформирован \d\d\.\d\d\.\d{4}, \d\d:\d\d:\d\d · ядро 0\.1\.0/)
    for (const text of [
      'Расход 1944 м³/ч Требуемое давление 91 Па Статус Расчёт выполнен',
      's3 504 Ø200 4.46 5.2',
      'П1 — DF-400: 1944 м³/ч, 94 Па, 45 %, 111 Вт',
      'Открытых коллизий не найдено.',
      'WARNING: s3: удельные потери 1.31 Па/м.',
    ]) {
      expect(page).toContain(text)
    }
  })

  it.each([31, 37])('leaves no heading alone at the foot of a page, after %i ducts', async count => {
    const [page] = await pdfPageTexts((await exportCalculationPdf(calculated(tower(count)))).bytes)
    expect(page).not.toMatch(/(Вентиляторы|Коллизии|предупреждения) 1 \/ 2$/)
  })

  it('owns a failing design, and carries a long table over numbered pages', async () => {
    const nodes = Array.from({ length: 81 }, (_, index) => node(`n${index}`, at(index, 0)))
    const segments = nodes.slice(1).map(({ id }, index) => duct(`n${index}-${id}`))
    const pages = await pdfPageTexts(
      (await exportCalculationPdf(calculated({ nodes, segments, fanSlots: [] }))).bytes,
    )
    expect(pages[0]).toContain('Требует исправлений')
    expect(pages[1]).toMatch(/^Участок м³\/ч Сечение м\/с Па/)
    expect(pages.join(' ')).toMatch(/n79-n80.*Места установки не заданы\..*ERROR: В системе отсутствует/)
    for (const [index, page] of pages.entries()) expect(page).toContain(`${index + 1} / ${pages.length}`)
  })
})

describe('the IFC model', () => {
  const linesOf = (project: ProjectFile) => strFromU8(exportIfc(project, new Date(0)).bytes).split('\n')

  it('numbers the elements of the default project from 20 to 42', () => {
    const lines = linesOf(calculated())
    expect(lines[3]).toContain("\\X2\\041F\\X0\\1.ifc','1970-01-01T00:00:00.000Z',")
    expect(lines[19]).toBe('#20=IFCCARTESIANPOINT((-6.0000,0.0000,3.0000));')
    expect(lines[22]).toBe(
      "#23=IFCFLOWSEGMENT('s0',#5,'\\X2\\0412043E0437043404430445043E0432043E0434\\X0\\ \\X2\\00D8\\X0\\400','L=4.000m; Q=1944.0m3/h',$,#22,$,$);",
    )
    expect(lines.slice(-4)).toEqual([
      "#41=IFCFLOWFITTING('fittingn2',#5,'tee',$,$,$,$,$);",
      "#42=IFCRELAGGREGATES('0b00000000000000000000',#5,'Elements',$,#12,(#23,#27,#31,#35,#39,#40,#41));",
      'ENDSEC;',
      'END-ISO-10303-21;',
    ])
  })

  it('aggregates nothing for an empty network', () => {
    expect(linesOf(calculated(NO_NETWORK)).at(-3)).toMatch(/^#12=IFCPROJECT/)
  })

  it('stays readable whatever the names and ids hold', async () => {
    const id = "it's-a-duct-with-a-long-nam\\e"
    const project = calculated({ name: "Д'ом 🏠é\\X2\\1\n\\\ud83c", segments: [{ ...duct('n0-n1'), id }] })
    const { fileName, bytes } = exportIfc(project)
    expect(fileName).toContain("Д'ом")
    expect(strFromU8(bytes)).toMatch(/^[\n -~]+$/)
    expect(await readIfc(bytes)).toMatchObject({
      name: 'Дом 🏠é\\X2\\1\\\ufffd',
      ducts: [{ id: 'itsaductwithalongnam\\e', start: [-6, 0, 3] }],
    })
  })
})
