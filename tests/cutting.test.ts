/*
 * Follows one order through the whole program: offcuts and parts go in, a plan is calculated,
 * improved and saved, its remnants go to the warehouse, and a CSV and a PDF come out. The program
 * is then closed and started again on the same root, where the plan, the saved order and the stock
 * must still be there. The steps depend on one another, so their order matters.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { readPdf } from '@marlox/testing/pdf'
import type { Frame, Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import {
  button,
  column,
  diagrams,
  editable,
  enterOrder,
  IMPROVABLE_PARTS,
  saveAs,
  tab,
  takeOffcuts,
  warehouseRows,
} from '../apps/cutting/src/testing/cutting-page.ts'
import { exitOf, startProgram } from './testing/running-program.ts'

/**
 * Resolves the path against the page's present address, which keeps the origin of the running
 * program. The calculator lives in an iframe, so callers work with that frame and not with the
 * page.
 */
async function openCutting(page: Page, language: string): Promise<Frame> {
  await page.goto(new URL(`/calculators/cutting?lang=${language}`, page.url()).href)
  const frame = await page.locator('iframe').elementHandle()
  return editable((await frame!.contentFrame())!)
}

test('a workshop cuts an order from its offcuts, exports it, and finds everything again after a restart', async () => {
  const root = mkdtempSync(join(tmpdir(), 'marlox-program-'))
  const [csvFile, pdfFile] = [join(root, 'order.csv'), join(root, 'order.pdf')]
  let { program, page } = await startProgram(root, [csvFile, pdfFile])
  // The closure reads the variable when the test ends, so after the restart it stops the second
  // program. The exit is listened for before the kill, and awaited only if the signal was
  // delivered.
  onTestFinished(async () => {
    const exit = exitOf(program)
    if (program.kill()) await exit
    rmSync(root, { recursive: true, force: true, maxRetries: 5 })
  })

  let cutting = await openCutting(page, 'ru')
  await takeOffcuts(cutting, '1500\t2\tБрус')
  await enterOrder(cutting, '6000\t0', `${IMPROVABLE_PARTS}\n1000\t1\tБрус\tОпора ворот`)
  await button(cutting, 'Рассчитать раскрой').click()
  await diagrams(cutting).first().waitFor()
  await button(cutting, 'Применить оптимальный').click()
  await saveAs(cutting, 'Ворота')
  await button(cutting, 'Переместить остатки на склад').click()
  await button(cutting, 'Остатки перемещены на склад').waitFor()
  expect(await page.evaluate(() => document.documentElement.scrollHeight - innerHeight)).toBe(0)

  await cutting.getByLabel('Язык интерфейса').selectOption('de')
  await button(cutting, 'CSV speichern').click()
  await button(cutting, 'Speichern').click()
  await expect.poll(() => readFileSync(csvFile, 'utf8')).toContain('остаток;Брус;1500;1;0;497')
  await button(cutting, 'PDF erstellen').click()
  await button(cutting, 'PDF speichern').click()
  const printed = async () =>
    (await readPdf(readFileSync(pdfFile))).flatMap(sheet => sheet.texts.map(({ text }) => text)).join(' ')
  await expect.poll(printed).toMatch(/Ворота.*Stückliste.*Опора ворот/)
  // The language was chosen inside the frame, yet the address of the page around it has to follow.
  expect(new URL(page.url()).search).toBe('?lang=de')
  // Closing before this answers true could lose what the restart is to find.
  await expect.poll(() => cutting.evaluate('marloxSaveBeforeRestart()')).toBe(true)

  const exit = exitOf(program)
  await page.close()
  await exit
  ;({ program, page } = await startProgram(root))
  cutting = await openCutting(page, 'ru')
  expect(await column(cutting, 'Длина детали')).toEqual(['2350', '1950', '2150', '1550', '1000', ''])
  await cutting.getByText('Оптимальность всех критериев доказана').waitFor()
  expect(await button(cutting, 'Остатки перемещены на склад').isDisabled()).toBe(true)
  await tab(cutting, 'Сохранённые').click()
  await button(cutting, 'Ворота').waitFor()
  await tab(cutting, 'Склад').click()
  // Of the two offcuts of 1500, one was cut for the part of 1000 and left 497; the other is still
  // whole.
  await expect
    .poll(() => warehouseRows(cutting))
    .toEqual([
      '1 × Брус, 497 мм, Доступно',
      '1 × Брус, 1500 мм, Доступно',
      '1 × По умолчанию, 1294 мм, Доступно',
    ])
})
