/*
 * Breaks each tool while it draws and expects a reassuring sentence, whose button brings the tool
 * back.
 */
import { openToolPage } from '@marlox/testing'
import { expect, test } from 'vitest'

test.each([
  ['thermal', 'Методика расчёта'],
  ['cutting', 'Как работать'],
  ['underfloor', 'Методика расчёта'],
  ['settlement-reference', 'О данных'],
  ['ventilation', 'Результат'],
])('an error in drawing %s leaves a sentence and a way back', async (app, name) => {
  const tool = await openToolPage(`apps/${app}`, page => page.getByRole('button', { name }).waitFor())
  try {
    const page = await tool.open()
    // The timer lets evaluate return before map is broken, so that the failure hits the page's own
    // drawing and not the call that plants it.
    await page.getByRole('button', { name }).evaluate(button =>
      setTimeout(() => {
        Array.prototype.map = () => {
          throw new Error('planted')
        }
        button.dispatchEvent(new MouseEvent('click', { bubbles: true }))
      }),
    )
    await page.getByText('Сохранённые данные не пострадали.').waitFor()
    await page.getByRole('button').click()
    await page.getByRole('button', { name }).waitFor()
    expect(await page.getByText('Сохранённые данные не пострадали.').count()).toBe(0)
  } finally {
    await tool.close()
  }
})
